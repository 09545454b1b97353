import { AccountHooks } from '@/application/abstractions/account_hooks'
import { DeviceInfoProvider } from '@/domain/ports/device_info_provider'
import { BrowserDeviceInfoProvider } from '@/infrastructure/adapters/browser_device_info_provider'
import { AppDatabase } from '@/infrastructure/data_sources/local/database/app_database'
import { openAppDatabase } from '@/infrastructure/data_sources/local/database/open_app_database'
import { BrowserConnectivity } from '@/platform/connectivity/browser_connectivity'
import { Connectivity } from '@/platform/connectivity/connectivity'
import { PagePrivateFiles } from '@/platform/files/page_private_files'
import { PrivateFiles } from '@/platform/files/private_files'
import { AppLifecycle } from '@/platform/lifecycle/app_lifecycle'
import { PageLifecycle } from '@/platform/lifecycle/page_lifecycle'
import { Preferences } from '@/platform/preferences/preferences'
import { SealedStorage } from '@/platform/secure_storage/sealed_storage'
import { SecureStorage } from '@/platform/secure_storage/secure_storage'
import { requestPersistentStorage } from '@/platform/storage/request_persistent_storage'
import type { Subsystem } from './subsystem'

/** What takes long to start, and is therefore begun before the rest. */
export interface BrowserDeviceParts {
  databaseWorker: Worker
  preferences: Promise<Preferences>
}

/** What the browser of this device gives. Tests put memory in its place. */
export async function browserDevice({ databaseWorker, preferences }: BrowserDeviceParts): Promise<Subsystem> {
  const loadedPreferences = await preferences
  return {
    register(services) {
      services.set(AppDatabase, openAppDatabase(databaseWorker))
      services.set(Preferences, loadedPreferences)
      services.add(SecureStorage, () => new SealedStorage())
      services.add(DeviceInfoProvider, () => new BrowserDeviceInfoProvider())
      services.add(Connectivity, () => new BrowserConnectivity())
      services.add(AppLifecycle, () => new PageLifecycle())
      services.add(PrivateFiles, () => new PagePrivateFiles())
    },

    start(get) {
      get(AccountHooks).accountsChanged.push((userIds) => {
        if (userIds.length > 0) void requestPersistentStorage()
      })
    },
  }
}
