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

/** Registers this device for push messages at the notification service, and revokes registrations. */
export class PushDeviceRemoteDataSource {
  constructor(private readonly http: AppHttpClient) {}

  async register(registration: PushRegistration): Promise<void> {
    const response = await this.http.post(notificationService`devices`, {
      ifUnanswered: 'sendAgain',
      body: registration,
    })
    response.read(record)
  }

  /** Authorised by a secret of the registration, because the account's token is gone once the user has signed out. */
  async revoke({ installationId, version, secret }: PushRevocation): Promise<void> {
    try {
      await this.http.delete(notificationService`devices`, {
        ifUnanswered: 'sendAgain',
        requiresAuth: false,
        headers: { Authorization: `DeviceRevocation ${installationId}:${version}:${secret}` },
        body: { installationId, registrationVersion: version },
      })
    } catch (error) {
      // A refusal counts as done, because another attempt would be refused as well.
      if (!isRefusal(error)) throw error
    }
  }
}

function isRefusal(error: unknown): boolean {
  if (error instanceof UnknownServerException) return error.statusCode !== null && error.statusCode < 500
  const canChange = error instanceof NetworkException || error instanceof RateLimitException
  return error instanceof ServerException && !canChange
}
