import { AccountContext } from '@/core/context/account_context'
import { anyInteger, anyText, mapOf, object, orNull } from '@/core/json/json_reader'
import type { AppHttpClient } from '@/core/network/app_http_client'
import type { AppVersionInfo } from '@/domain/device/app_release'
import type { ClientPlatform } from '@/domain/device/device_snapshot'
import type { InstalledAppInfo } from '@/domain/device/installed_app_info'
import type { ClientErrorReport } from '@/domain/errors/client_error_report'
import { platformService } from '@/infrastructure/http/service_addresses'
import { clientErrorToJson } from './client_error_request_dto'

/** Sends error reports and asks for newer releases. */
export class PlatformRemoteDataSource {
  constructor(private readonly http: AppHttpClient) {}

  reportError(report: ClientErrorReport): Promise<void> {
    return this.send(platformService`ClientErrors`, clientErrorToJson(report))
  }

  reportErrorBatch(reports: readonly ClientErrorReport[]): Promise<void> {
    return this.send(platformService`ClientErrors/batch`, { items: reports.map(clientErrorToJson) })
  }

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

  /** Errors can also occur without an account, as before the sign-in. Their reports are sent without a token. */
  private async send(url: URL, body: unknown): Promise<void> {
    await this.http.post(url, {
      ifUnanswered: 'leaveOpen',
      body,
      requiresAuth: AccountContext.currentIdOrNull !== null,
    })
  }
}

/** Invalid fields are replaced by defaults, because a mistake in one of them must not prevent an update. */
const readAppVersionInfo = object<AppVersionInfo>((field) => ({
  versionName: field('latestVersionName', orNull(anyText)) ?? '0.0.0',
  versionCode: field('latestVersionCode', orNull(anyInteger)) ?? 0,
  minSupportedVersionCode: field('minSupportedVersionCode', orNull(anyInteger)) ?? 0,
  downloadUrl: field('downloadUrl', orNull(anyText)) ?? '',
  releaseNotes: field('releaseNotes', orNull(mapOf(anyText))) ?? {},
}))
