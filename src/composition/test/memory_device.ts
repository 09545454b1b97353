/*
 * Builds in-memory versions of platform parts and offers them in two ways: as `ground`, a
 * subsystem that enters them into a composition, and as plain properties that tests can read and
 * steer. The parts that hold state are created once per call of `memoryDevice`, outside
 * `register`, so a second composition with the same `ground` receives the same objects. A second
 * call of `memoryDevice` builds a new set, which is how a test gets another device.
 */
import { MediaEncryptionService } from '@/application/media/media_encryption_service'
import type { Subsystem } from '@/composition/subsystem'
import { DeviceInfoProvider } from '@/domain/device/device_info_provider'
import { NotificationMailbox } from '@/domain/notifications/notification_mailbox'
import { PushPlatform } from '@/domain/notifications/push_platform'
import { SystemNotifications } from '@/domain/notifications/system_notifications'
import { AppDatabase } from '@/infrastructure/database/app_database'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import { BrowserDeviceInfoProvider } from '@/infrastructure/device/browser_device_info_provider'
import { MediaEncryptionServiceImpl } from '@/infrastructure/media/media_encryption_service_impl'
import { mediaJobs } from '@/infrastructure/media/media_jobs'
import { MemoryPushPlatform } from '@/infrastructure/notifications/memory_push_platform'
import { Connectivity } from '@/platform/connectivity/connectivity'
import { ManualConnectivity } from '@/platform/connectivity/manual_connectivity'
import { MemoryPrivateFiles } from '@/platform/files/memory_private_files'
import { PrivateFiles } from '@/platform/files/private_files'
import { AppLifecycle } from '@/platform/lifecycle/app_lifecycle'
import { ManualLifecycle } from '@/platform/lifecycle/manual_lifecycle'
import { LaunchLink } from '@/platform/links/launch_link'
import { ManualNotificationPermission } from '@/platform/notifications/manual_notification_permission'
import { NotificationPermission } from '@/platform/notifications/notification_permission'
import { ApplicationUpdate } from '@/platform/offline/application_update'
import { MemoryPreferences } from '@/platform/preferences/memory_preferences'
import { Preferences } from '@/platform/preferences/preferences'
import { MemorySecureStorage } from '@/platform/secure_storage/memory_secure_storage'
import { SecureStorage } from '@/platform/secure_storage/secure_storage'
import { MediaServer } from '@/platform/served_media/media_server'
import { inlineWorker } from '@/platform/workers/inline_worker'
import { JobWorker } from '@/platform/workers/job_worker'
import { MemoryNotifications } from './memory_notifications'

/**
 * A device in memory, for tests and for rendering the first screen during the build. Composing the application again on
 * the same device simulates a restart: everything stored is still there.
 */
export function memoryDevice() {
  const database = openMemoryAppDatabase()
  const storage = new MemorySecureStorage()
  const connectivity = new ManualConnectivity()
  const lifecycle = new ManualLifecycle()
  const files = new MemoryPrivateFiles()
  // The jobs work on the same `files` object that `register` provides as `PrivateFiles`. With a
  // second instance, a job would look for a path in a store to which the application never wrote.
  const jobs = mediaJobs(files)
  const mediaWorker = new JobWorker(() => inlineWorker(Object.values(jobs)))
  // Takes the same `jobs` object from which the worker was built, so that the jobs which the
  // service knows are also the ones which the worker can run.
  const encryption = new MediaEncryptionServiceImpl(mediaWorker, jobs, files)
  const preferences = new MemoryPreferences()
  const permission = new ManualNotificationPermission()
  const pushPlatform = new MemoryPushPlatform()
  const notifications = new MemoryNotifications()
  /** The page from which the application reads its URL at the next start. */
  const page = { location: { href: 'http://localhost/' }, history: { state: null, replaceState: () => {} } }
  // `register` runs once for each composition. What it takes from the enclosing function survives
  // a restart, and what it creates with `new` starts afresh. Anything that has to outlast a
  // restart therefore belongs outside.
  const ground: Subsystem = {
    register(services) {
      services.set(AppDatabase, database)
      services.set(SecureStorage, storage)
      services.set(DeviceInfoProvider, new BrowserDeviceInfoProvider({ language: 'fa' }))
      services.set(Connectivity, connectivity)
      services.set(AppLifecycle, lifecycle)
      services.set(PrivateFiles, files)
      services.set(MediaEncryptionService, encryption)
      services.set(MediaServer, new MediaServer(async () => false))
      services.set(Preferences, preferences)
      services.set(NotificationPermission, permission)
      services.set(PushPlatform, pushPlatform)
      services.set(ApplicationUpdate, new ApplicationUpdate())
      // A new `LaunchLink` for each start, but around the same `page` object. A test chooses the
      // next URL by changing `device.page.location.href` before it composes again. Assigning
      // another object to `device.page` would have no effect, because this closure keeps the
      // first.
      services.set(LaunchLink, new LaunchLink(page))
      // One object stands behind this key and the next, so a test sees shown notifications and
      // waiting letters in the same place.
      services.set(SystemNotifications, notifications)
      services.set(NotificationMailbox, notifications)
    },
  }
  return {
    ground,
    database,
    storage,
    connectivity,
    lifecycle,
    files,
    preferences,
    permission,
    pushPlatform,
    notifications,
    page,
  }
}
