import type { AppHttpClient } from '@/core/network/app_http_client'
import type { CancellationToken } from '@/core/network/cancellation_token'
import type { AppInfoProvider } from '@/domain/device/app_info_provider'
import type { DeviceInfoProvider } from '@/domain/device/device_info_provider'
import type { ReportEvidence, SubmissionOptions } from '@/domain/help/help_repository'
import type { HelpHistory, HelpKind, Report, SupportRequest } from '@/domain/help/help_submission'
import { fileService, platformService } from '@/infrastructure/http/service_addresses'
import { type EvidencePlace, readEvidencePlace, readHelpHistory } from './help_dto'

/** Sends support requests and reports, with the evidence that belongs to a report, and fetches their history. */
export class HelpRemoteDataSource {
  constructor(
    private readonly http: AppHttpClient,
    private readonly application: AppInfoProvider,
    private readonly device: DeviceInfoProvider,
  ) {}

  async requestSupport(
    request: SupportRequest,
    { submissionKey, cancelToken }: SubmissionOptions,
  ): Promise<void> {
    const [{ versionName: appVersion }, { platform: clientPlatform }] = await Promise.all([
      this.application.load(),
      this.device.load(),
    ])
    const body = { ...request, submissionKey, appVersion, clientPlatform }
    await this.http.post(platformService`Help/support`, { ifUnanswered: 'sendAgain', body, cancelToken })
  }

  async report(report: Report, { submissionKey, cancelToken }: SubmissionOptions): Promise<void> {
    await this.http.post(platformService`Help/reports`, {
      ifUnanswered: 'sendAgain',
      body: { ...report, submissionKey },
      cancelToken,
    })
  }

  async getHistory(kind: HelpKind, page: number, cancelToken: CancellationToken): Promise<HelpHistory> {
    const response = await this.http.get(platformService`Help/${kind}`, { query: { page }, cancelToken })
    return response.read(readHelpHistory)
  }

  async announceEvidence(
    { messageType, contentType, bytes }: ReportEvidence,
    { submissionKey, cancelToken }: SubmissionOptions,
  ): Promise<EvidencePlace> {
    const body = { submissionKey, messageType, contentType, size: bytes.length }
    const response = await this.http.post(fileService`v1/report-evidence`, {
      ifUnanswered: 'sendAgain',
      body,
      cancelToken,
    })
    return response.read(readEvidencePlace)
  }

  /** The evidence is not encrypted, so it is only sent over HTTPS, or to the origin of the file service. */
  sendEvidence(uploadUrl: string, { bytes, contentType }: ReportEvidence, cancelToken: CancellationToken) {
    const url = new URL(uploadUrl)
    if (url.protocol !== 'https:' && url.origin !== fileService`v1`.origin) {
      throw new RangeError('Evidence is only sent to secure addresses')
    }
    const headers = { 'content-type': contentType, 'x-amz-server-side-encryption': 'AES256' }
    return this.http.putStream(url, bytes, { headers, cancelToken })
  }

  async completeEvidence(fileId: string, cancelToken: CancellationToken): Promise<string> {
    const response = await this.http.post(fileService`v1/report-evidence/${fileId}/complete`, {
      ifUnanswered: 'sendAgain',
      cancelToken,
    })
    return response.read(readEvidencePlace).fileId
  }
}
