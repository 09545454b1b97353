/*
 * Looks up the newest release for the running build and its platform, which `decideUpdate` can
 * then compare with that build.
 */
import type { Result } from '@/core/errors/result'
import type { AppVersionInfo } from './app_release'
import type { ClientPlatform } from './device_snapshot'
import type { InstalledAppInfo } from './installed_app_info'

export abstract class AppReleaseRepository {
  abstract getLatestRelease(
    installed: InstalledAppInfo,
    platform: ClientPlatform,
  ): Promise<Result<AppVersionInfo>>
}
