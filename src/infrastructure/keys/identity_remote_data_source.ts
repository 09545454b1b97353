import { AccountContext } from '@/core/context/account_context'
import { encodeBase64 } from '@/core/json/base64'
import type { JsonRecord } from '@/core/json/json_reader'
import type { AppHttpClient } from '@/core/network/app_http_client'
import type { Found, OpenChanges } from '@/infrastructure/http/open_changes'
import { securityService } from '@/infrastructure/http/service_addresses'
import { type GetPrivateKeyResponseDto, readGetPrivateKeyResponse } from './get_private_key_response_dto'
import { type GetPublicKeyResponseDto, readGetPublicKeyResponse } from './get_public_key_response_dto'

/** The private key of an identity, sealed with the user's password. */
export interface KeyBackupDto {
  encryptedPrivateKey: Uint8Array
  salt: Uint8Array
}

/** The name of the one change that may be open. */
const keyChange = 'identity-key'

/** The public keys of all users, and the account's own key backup. */
export class IdentityRemoteDataSource {
  constructor(
    private readonly http: AppHttpClient,
    private readonly changes: OpenChanges,
  ) {}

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

  /** The user's present key, or the one of that version. */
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

  /** Replaces the key. Without a backup the service has none for the new one. */
  async changeKey(key: Uint8Array, backup: KeyBackupDto | null): Promise<void> {
    const publicKey = encodeBase64(key)
    await this.changes.makeOnce({
      name: keyChange,
      wanted: { publicKey },
      isPersonal: false,
      send: async () => {
        await this.http.put(securityService`UserIdentity/ChangeKey`, {
          ifUnanswered: 'leaveOpen',
          body: { publicKey, ...(backup && backupToJson(backup)) },
        })
        return publicKey
      },
      find: this.findOwnKey,
    })
  }

  /** The key that the account has got by a change whose answer was lost; null when there is none. */
  recallKeyChange(): Promise<string | null> {
    return this.changes.recall(keyChange, this.findOwnKey)
  }

  private readonly findOwnKey = async (wanted: JsonRecord): Promise<Found<string> | null> => {
    const { publicKey } = await this.getPublicKey(AccountContext.currentId)
    const registered = encodeBase64(publicKey)
    return registered === wanted.publicKey ? { answer: registered } : null
  }
}

function backupToJson({ encryptedPrivateKey, salt }: KeyBackupDto): Record<string, string> {
  return { encryptedPrivateKey: encodeBase64(encryptedPrivateKey), salt: encodeBase64(salt) }
}
