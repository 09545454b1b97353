import { encodeBase64 } from '@/core/json/base64'
import type { AppHttpClient } from '@/core/network/app_http_client'
import { securityService } from '@/infrastructure/http/service_addresses'
import { type GetPrivateKeyResponseDto, readGetPrivateKeyResponse } from './get_private_key_response_dto'
import { type GetPublicKeyResponseDto, readGetPublicKeyResponse } from './get_public_key_response_dto'

/** An account's private key, encrypted with the user's password. */
export interface KeyBackupDto {
  encryptedPrivateKey: Uint8Array
  salt: Uint8Array
}

/** Accesses the public keys of all users, and the account's own key backup. */
export class IdentityRemoteDataSource {
  constructor(private readonly http: AppHttpClient) {}

  /** Registers the account's first key, in base64. */
  async create(publicKey: string): Promise<void> {
    await this.http.post(securityService`UserIdentity/Create`, {
      ifUnanswered: 'leaveOpen',
      body: { publicKey },
    })
  }

  async getPrivateKey(): Promise<GetPrivateKeyResponseDto> {
    return (await this.http.get(securityService`UserIdentity/PrivateKey`)).read(readGetPrivateKeyResponse)
  }

  /** Returns the user's current key, or the one of the given version. */
  async getPublicKey(userId: string, version: number | null = null): Promise<GetPublicKeyResponseDto> {
    const response = await this.http.get(securityService`UserIdentity/PublicKey/${userId}`, {
      query: { version },
    })
    return response.read(readGetPublicKeyResponse)
  }

  async updateEncryptedPrivateKey(backup: KeyBackupDto): Promise<void> {
    await this.http.put(securityService`UserIdentity/EncryptedPrivateKey`, {
      ifUnanswered: 'sendAgain',
      body: backupToJson(backup),
    })
  }

  /** Replaces the account's key. If `backup` is null, the service has no backup of the new key. */
  async changeKey(publicKey: Uint8Array, backup: KeyBackupDto | null): Promise<void> {
    await this.http.put(securityService`UserIdentity/ChangeKey`, {
      ifUnanswered: 'leaveOpen',
      body: { publicKey: encodeBase64(publicKey), ...(backup && backupToJson(backup)) },
    })
  }
}

function backupToJson({ encryptedPrivateKey, salt }: KeyBackupDto): Record<string, string> {
  return { encryptedPrivateKey: encodeBase64(encryptedPrivateKey), salt: encodeBase64(salt) }
}
