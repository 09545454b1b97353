import {
  NetworkException,
  RateLimitException,
  ServerException,
  UnknownServerException,
} from '@/core/exceptions/server_exception'
import { record } from '@/core/json/json_reader'
import type { AppHttpClient } from '@/core/network/app_http_client'
import type { PushRegistration, PushRevocation } from '@/domain/notifications/push_registration'
import { notificationService } from '@/infrastructure/http/service_addresses'

/** To which devices the notification service pushes. */
export class PushDeviceRemoteDataSource {
  constructor(private readonly http: AppHttpClient) {}

  async register(registration: PushRegistration): Promise<void> {
    const response = await this.http.post(notificationService`devices`, {
      ifUnanswered: 'sendAgain',
      body: registration,
    })
    response.read(record)
  }

  /** Without the account's token, which is gone when somebody has signed out. */
  async revoke({ installationId, version, secret }: PushRevocation): Promise<void> {
    try {
      await this.http.delete(notificationService`devices`, {
        ifUnanswered: 'sendAgain',
        requiresAuth: false,
        headers: { Authorization: `DeviceRevocation ${installationId}:${version}:${secret}` },
        body: { installationId, registrationVersion: version },
      })
    } catch (error) {
      // A refusal would be the same every time.
      if (!isRefusal(error)) throw error
    }
  }
}

function isRefusal(error: unknown): boolean {
  if (error instanceof UnknownServerException) return error.statusCode !== null && error.statusCode < 500
  const canChange = error instanceof NetworkException || error instanceof RateLimitException
  return error instanceof ServerException && !canChange
}
