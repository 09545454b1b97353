import { AppInfoProvider } from '@/domain/device/app_info_provider'
import type { InstalledAppInfo } from '@/domain/device/installed_app_info'

const { TAVORA_VERSION_NAME, TAVORA_VERSION_CODE } = import.meta.env

const appInfo: InstalledAppInfo = {
  versionName: String(TAVORA_VERSION_NAME),
  versionCode: Number(TAVORA_VERSION_CODE),
  packageName: 'app.tavora',
  flavor: 'production',
}

export class BuildAppInfoProvider extends AppInfoProvider {
  async load(): Promise<InstalledAppInfo> {
    return appInfo
  }
}
