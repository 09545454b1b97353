/*
 * Provides the version, package name and flavor of the running build.
 */
import type { InstalledAppInfo } from './installed_app_info'

export abstract class AppInfoProvider {
  abstract load(): Promise<InstalledAppInfo>
}
