import { AccountContext } from '@/core/context/account_context'
import type { AppHttpClient } from '@/core/network/app_http_client'
import type { ClientPlatform } from '@/domain/device/device_snapshot'
import type { ClientErrorReport } from '@/domain/errors/client_error_report'
import { platformService } from '@/infrastructure/http/service_addresses'
import { type AppReleaseResponseDto, readAppReleaseResponse } from './app_release_response_dto'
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

  async getLatestRelease(platform: ClientPlatform, versionCode: number): Promise<AppReleaseResponseDto> {
    const response = await this.http.get(platformService`AppVersions/check`, {
      query: { platform, versionCode },
      requiresAuth: false,
    })
    return response.read(readAppReleaseResponse)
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
