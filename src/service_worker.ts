// The service worker, which runs without a page. Here are only the browser's events; other modules handle them.
import { opensUpload, openUpload } from '@/infrastructure/media/opened_upload'
import { NotificationWorker } from '@/infrastructure/notifications/notification_worker'
import { ApplicationFiles, takeOver } from '@/platform/offline/application_files'
import { askPage, isForPage } from '@/platform/served_media/ask_page'
import { takeCare } from '@/platform/served_media/media_request'

declare const self: ServiceWorkerGlobalScope
/** Both values are inserted by the build. */
declare const APPLICATION_FILES: Readonly<Record<string, string>>
declare const RARE_FILES: readonly string[]

const files = new ApplicationFiles(self.location.origin, APPLICATION_FILES, RARE_FILES)
const notifications = new NotificationWorker(self.clients, self.registration)

self.addEventListener('install', (event) => event.waitUntil(files.store()))

// Runs once no page uses a previous version any more, or when a page has asked this version to take over.
self.addEventListener('activate', (event) => {
  // An even newer version that is being installed may need the old files. They stay until it is activated.
  const cleared = self.registration.installing ? undefined : files.removeOthers()
  event.waitUntil(Promise.all([self.clients.claim(), cleared]))
})

self.addEventListener('fetch', (event) => {
  const { request, clientId } = event
  if (isForPage(request, self.location.origin)) {
    return event.respondWith(self.clients.get(clientId).then((page) => askPage(request, page)))
  }
  if (opensUpload(request)) return event.respondWith(openUpload(request))
  const answer = files.answer(request)
  if (answer) event.respondWith(answer)
})

self.addEventListener('message', (event) => {
  if (event.data === takeOver) void self.skipWaiting()
  if (event.data === takeCare) event.waitUntil(self.clients.claim())
})

self.addEventListener('push', (event) => event.waitUntil(notifications.receive(event.data?.text() ?? '')))

self.addEventListener('notificationclick', (event) => event.waitUntil(notifications.open(event.notification)))
