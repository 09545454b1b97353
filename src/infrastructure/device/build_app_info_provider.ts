import { AppInfoProvider } from '@/domain/device/app_info_provider'
import type { InstalledAppInfo } from '@/domain/device/installed_app_info'

const appInfo: InstalledAppInfo = {
  versionName: '1.0.0',
  versionCode: 1,
  packageName: 'app.tavora',
  flavor: 'production',
}

export class BuildAppInfoProvider extends AppInfoProvider {
  async load(): Promise<InstalledAppInfo> {
    return appInfo
  }
}
