import { anyInteger, anyText, mapOf, object, orNull } from '@/core/json/json_reader'
import type { AppHttpClient } from '@/core/network/app_http_client'
import type { AppVersionInfo } from '@/domain/device/app_release'
import type { ClientPlatform } from '@/domain/device/device_snapshot'
import type { InstalledAppInfo } from '@/domain/device/installed_app_info'
import { platformService } from '@/infrastructure/http/service_addresses'

/** Which version of the application is current. */
export class AppReleaseRemoteDataSource {
  constructor(private readonly http: AppHttpClient) {}

  async getLatestRelease(
    { versionCode }: InstalledAppInfo,
    platform: ClientPlatform,
  ): Promise<AppVersionInfo> {
    const response = await this.http.get(platformService`AppVersions/check`, {
      query: { platform, versionCode },
      requiresAuth: false,
    })
    return response.read(readAppVersionInfo)
  }
}

/** A mistake in one field must not keep a phone from its update. */
const readAppVersionInfo = object<AppVersionInfo>((field) => ({
  versionName: field('latestVersionName', orNull(anyText)) ?? '0.0.0',
  versionCode: field('latestVersionCode', orNull(anyInteger)) ?? 0,
  minSupportedVersionCode: field('minSupportedVersionCode', orNull(anyInteger)) ?? 0,
  downloadUrl: field('downloadUrl', orNull(anyText)) ?? '',
  releaseNotes: field('releaseNotes', orNull(mapOf(anyText))) ?? {},
}))
