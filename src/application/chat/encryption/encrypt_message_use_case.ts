import { attempt } from '@/application/keys/attempt'
import { AccountContext } from '@/core/context/account_context'
import type { Result } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { PayloadMessage } from '@/domain/chat/messages/payload_message'
import type { CryptoService } from '@/domain/keys/crypto_service'
import type { GetSharedSecretUseCase } from './get_shared_secret_use_case'
import type { MessageKeys } from './message_keys'

export interface EncryptMessageParams {
  /** With its content in plain text. */
  readonly payload: PayloadMessage
  /** For a new message, usually the newest keys of both users; for a changed one, the keys that the message names. */
  readonly keys: MessageKeys
  /** Uses only keys that are on this device. */
  readonly localOnly?: boolean
}

/** Encrypts a message's content with a new key, and that key with the secret that the two users share. */
export class EncryptMessageUseCase extends AccountUseCase<PayloadMessage, EncryptMessageParams> {
  constructor(
    private readonly secrets: GetSharedSecretUseCase,
    private readonly crypto: CryptoService,
  ) {
    super()
  }

  protected async execute({
    payload,
    keys,
    localOnly,
  }: EncryptMessageParams): Promise<Result<PayloadMessage>> {
    const shared = await this.secrets.call(AccountContext.currentId, { ...keys, localOnly })
    if (!shared.ok) return shared
    const { secret, myKeyVersion, peerKeyVersion } = shared.value
    return attempt('Failed to encrypt message', async () => {
      const key = this.crypto.generateSymmetricKey()
      return {
        ...payload,
        content: await this.crypto.encryptMessage(payload.content, key),
        encryptionType: 'e2ee',
        encryptedMessageKey: await this.crypto.encryptMessage(key, secret),
        senderKeyVersion: myKeyVersion,
        targetKeyVersion: peerKeyVersion,
      }
    })
  }
}
