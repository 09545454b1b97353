// The application's side that lives without a page. Here are only the browser's events; each concern has a module.
import { opensUpload, openUpload } from '@/infrastructure/media/opened_upload'
import { NotificationWorker } from '@/infrastructure/notifications/notification_worker'
import { ApplicationFiles, takeOver } from '@/platform/offline/application_files'
import { askPage, isForPage } from '@/platform/served_media/ask_page'
import { takeCare } from '@/platform/served_media/media_request'

declare const self: ServiceWorkerGlobalScope
/** Written in by the build. */
declare const APPLICATION_FILES: Readonly<Record<string, string>>
declare const RARE_FILES: readonly string[]

const files = new ApplicationFiles(self.location.origin, APPLICATION_FILES, RARE_FILES)
const notifications = new NotificationWorker(self.clients, self.registration)

self.addEventListener('install', (event) => event.waitUntil(files.store()))

// Runs when the last page of the version before has gone, or has asked for this one.
self.addEventListener('activate', (event) => {
  // While a still newer version stores its files, the old ones stay until that one has its turn.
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
