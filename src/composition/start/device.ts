import { AccountHooks } from '@/application/account/account_hooks'
import { ImageProcessingService } from '@/application/media/image_processing_service'
import { MediaEncryptionService } from '@/application/media/media_encryption_service'
import { VideoProcessingService } from '@/application/media/video_processing_service'
import { VoiceRecorder } from '@/application/media/voice_recorder'
import type { Subsystem } from '@/composition/subsystem'
import { Guard } from '@/core/errors/guard'
import { Translate } from '@/core/texts/translate'
import { DeviceInfoProvider } from '@/domain/device/device_info_provider'
import { NotificationMailbox } from '@/domain/notifications/notification_mailbox'
import { PushPlatform } from '@/domain/notifications/push_platform'
import { SystemNotifications } from '@/domain/notifications/system_notifications'
import { UserPreferencesRepository } from '@/domain/settings/user_preferences_repository'
import { AppDatabase } from '@/infrastructure/database/app_database'
import { databaseFileName } from '@/infrastructure/database/database_file_name'
import { openAppDatabase } from '@/infrastructure/database/open_app_database'
import { BrowserDeviceInfoProvider } from '@/infrastructure/device/browser_device_info_provider'
import { ImageProcessingServiceImpl } from '@/infrastructure/media/image_processing_service_impl'
import { MediaEncryptionServiceImpl } from '@/infrastructure/media/media_encryption_service_impl'
import { mediaJobs } from '@/infrastructure/media/media_jobs'
import { MicrophoneRecorder } from '@/infrastructure/media/microphone_recorder'
import { VideoProcessingServiceImpl } from '@/infrastructure/media/video_processing_service_impl'
import { BrowserNotifications } from '@/infrastructure/notifications/browser_notifications'
import { BrowserPushPlatform } from '@/infrastructure/notifications/browser_push_platform'
import { NotificationShelf, StoredMailbox } from '@/infrastructure/notifications/stored_mailbox'
import { BrowserConnectivity } from '@/platform/connectivity/browser_connectivity'
import { Connectivity } from '@/platform/connectivity/connectivity'
import { removeDatabaseSetAside } from '@/platform/database/database_folder'
import { FileUrls } from '@/platform/files/file_urls'
import { PagePrivateFiles } from '@/platform/files/page_private_files'
import { PrivateFiles } from '@/platform/files/private_files'
import { WorkerPrivateFiles } from '@/platform/files/worker_private_files'
import { AppLifecycle } from '@/platform/lifecycle/app_lifecycle'
import { PageLifecycle } from '@/platform/lifecycle/page_lifecycle'
import { LaunchLink } from '@/platform/links/launch_link'
import { BrowserNotificationPermission } from '@/platform/notifications/browser_notification_permission'
import { NotificationPermission } from '@/platform/notifications/notification_permission'
import { ApplicationUpdate } from '@/platform/offline/application_update'
import { Preferences } from '@/platform/preferences/preferences'
import { SealedStorage } from '@/platform/secure_storage/sealed_storage'
import { SecureStorage } from '@/platform/secure_storage/secure_storage'
import { MediaServer } from '@/platform/served_media/media_server'
import { startMediaServer } from '@/platform/served_media/start_media_server'
import { accountsMark } from '@/platform/storage/accounts_mark'
import { requestPersistentStorage } from '@/platform/storage/request_persistent_storage'
import { JobWorker } from '@/platform/workers/job_worker'
import { MediaPlayer } from '@/presentation/shared/media/media_player'

/** Mostly parts that take long to start: `main.ts` starts these while the rest of the code is still loading. */
export interface BrowserDeviceParts {
  databaseWorker: Worker
  onUnreadableDatabase?: () => void
  preferences: Promise<Preferences>
  secureStorage?: SecureStorage
  update?: ApplicationUpdate
}

/** Registers the browser's implementations of the database, files, media and so on. Most tests use `memoryDevice`. */
export async function browserDevice({
  databaseWorker,
  onUnreadableDatabase,
  preferences,
  secureStorage = new SealedStorage(),
  update = new ApplicationUpdate(),
}: BrowserDeviceParts): Promise<Subsystem> {
  const loadedPreferences = await preferences
  const mediaWorker = new JobWorker(startMediaWorker)
  const notifications = new NotificationShelf()
  return {
    register(services) {
      services.set(AppDatabase, openAppDatabase(databaseWorker, onUnreadableDatabase))
      services.set(Preferences, loadedPreferences)
      services.set(ApplicationUpdate, update)
      // Created at once, because it has to take the link out of the page's URL before other code reads the URL.
      services.set(LaunchLink, new LaunchLink())
      services.set(SecureStorage, secureStorage)
      services.add(DeviceInfoProvider, () => new BrowserDeviceInfoProvider())
      services.add(Connectivity, () => new BrowserConnectivity())
      services.add(NotificationPermission, () => new BrowserNotificationPermission())
      services.add(PushPlatform, () => new BrowserPushPlatform())
      services.add(AppLifecycle, () => new PageLifecycle())
      services.add(PrivateFiles, () => new PagePrivateFiles(mediaWorker))
      services.add(MediaServer, () => startMediaServer(navigator.serviceWorker))
      services.add(NotificationMailbox, () => new StoredMailbox(notifications, navigator.serviceWorker))
      services.add(
        SystemNotifications,
        (get) =>
          new BrowserNotifications(
            () => navigator.serviceWorker.getRegistration(),
            notifications,
            () => new Translate(get(UserPreferencesRepository).locale),
          ),
      )
      services.add(
        MediaEncryptionService,
        (get) =>
          new MediaEncryptionServiceImpl(mediaWorker, mediaJobs(new WorkerPrivateFiles()), get(PrivateFiles)),
      )
      services.add(VoiceRecorder, (get) => new MicrophoneRecorder(() => get(MediaPlayer).pause()))
      services.add(
        VideoProcessingService,
        (get) =>
          new VideoProcessingServiceImpl(
            get(PrivateFiles),
            get(MediaEncryptionService),
            () => new JobWorker(startVideoWorker),
          ),
      )
      services.add(
        ImageProcessingService,
        (get) =>
          new ImageProcessingServiceImpl(
            new JobWorker(startPictureWorker),
            get(PrivateFiles),
            get(MediaEncryptionService),
            get(FileUrls),
            get(Guard),
          ),
      )
    },

    start(get) {
      get(AccountHooks).leftByChoice.push(() => void removeDatabaseSetAside(databaseFileName))
      get(AccountHooks).accountsChanged.push((userIds) => {
        accountsMark.set(userIds.length > 0)
        if (userIds.length > 0) void requestPersistentStorage()
      })
    },
  }
}

/** Writes files for the page, and encrypts and decrypts them. */
function startMediaWorker(): Worker {
  // The URL has to be written right here, inside of `new Worker(…)`: otherwise the build does not find the worker.
  return new Worker(new URL('../../infrastructure/media/media_worker.ts', import.meta.url), {
    type: 'module',
    name: 'media',
  })
}

/** Decodes, scales and encodes pictures. */
function startPictureWorker(): Worker {
  return new Worker(new URL('../../infrastructure/media/picture_worker.ts', import.meta.url), {
    type: 'module',
    name: 'pictures',
  })
}

/** Encodes videos. */
function startVideoWorker(): Worker {
  return new Worker(new URL('../../infrastructure/media/video_worker.ts', import.meta.url), {
    type: 'module',
    name: 'videos',
  })
}
