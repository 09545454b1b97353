/*
 * Lets the domain load the installed application's details asynchronously.
 */
import type { InstalledAppInfo } from '@/domain/value_objects/platform/installed_app_info'

export abstract class AppInfoProvider {
  abstract load(): Promise<InstalledAppInfo>
}
