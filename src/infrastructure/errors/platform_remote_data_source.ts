import { AccountContext } from '@/core/context/account_context'
import { anyInteger, anyText, mapOf, object, orNull } from '@/core/json/json_reader'
import type { AppHttpClient } from '@/core/network/app_http_client'
import type { AppVersionInfo } from '@/domain/device/app_release'
import type { ClientPlatform } from '@/domain/device/device_snapshot'
import type { InstalledAppInfo } from '@/domain/device/installed_app_info'
import type { ClientErrorReport } from '@/domain/errors/client_error_report'
import { platformService } from '@/infrastructure/http/service_addresses'
import { clientErrorToJson } from './client_error_request_dto'

/** Reports of errors, and the question for a newer release. */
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

  /** Errors happen before anybody is signed in, too. */
  private async send(url: URL, body: unknown): Promise<void> {
    await this.http.post(url, {
      ifUnanswered: 'leaveOpen',
      body,
      requiresAuth: AccountContext.currentIdOrNull !== null,
    })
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
