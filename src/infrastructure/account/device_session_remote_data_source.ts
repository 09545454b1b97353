import type { AppHttpClient } from '@/core/network/app_http_client'
import type { HttpResponse } from '@/core/network/http_response'
import type { DeviceSession, DeviceSessionPage } from '@/domain/account/device_session'
import { nullWhenMissing } from '@/infrastructure/http/null_when_missing'
import { securityService } from '@/infrastructure/http/service_addresses'
import { readDeviceSessionPage } from './device_session_dto'

export class DeviceSessionRemoteDataSource {
  constructor(private readonly http: AppHttpClient) {}

  async list(cursor: string | null = null): Promise<DeviceSessionPage> {
    const response = await this.http.get(securityService`Sessions`, { query: { limit: 20, cursor } })
    return response.read(readDeviceSessionPage)
  }

  /**
   * Returns false if the service has accepted the request, but not finished it; so does `logoutCurrent`. Also succeeds
   * if the session is gone already, for example because the answer to an earlier attempt was lost.
   */
  async revoke({ id, loginId }: DeviceSession): Promise<boolean> {
    const response = await nullWhenMissing(
      this.http.post(securityService`Sessions/${id}/Revoke`, {
        ifUnanswered: 'sendAgain',
        body: { loginId },
      }),
    )
    return response === null || isFinished(response)
  }

  async logoutCurrent(): Promise<boolean> {
    return isFinished(await this.http.post(securityService`User/Logout`, { ifUnanswered: 'sendAgain' }))
  }
}

function isFinished(response: HttpResponse): boolean {
  return response.statusCode !== 202
}
