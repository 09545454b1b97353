import type { E2eeKeyStore } from '@/application/keys/e2ee_key_store'
import { CryptoKeyMismatchFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import type { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import type { DecryptMessageListUseCase } from './decrypt_message_list_use_case'
import type { EncryptMessageUseCase } from './encrypt_message_use_case'
import { isForWriter, newestKeys } from './message_keys'

/**
 * Encrypts a message again right before it is sent, if its receiver's key was missing or has changed since it was
 * written. A receiver who has started anew on a new phone cannot read messages for the old key.
 */
export class SealWaitingMessageUseCase {
  constructor(
    private readonly messages: Pick<PrivateMessageRepository, 'updateMessageValue'>,
    private readonly keyStore: Pick<E2eeKeyStore, 'peerLatest'>,
    private readonly decryption: Pick<DecryptMessageListUseCase, 'call'>,
    private readonly encryption: Pick<EncryptMessageUseCase, 'call'>,
  ) {}

  /** Returns the message as it can be sent; null if it was deleted meanwhile. */
  async call(message: PrivateMessage): Promise<Result<PrivateMessage | null>> {
    const { id, userAccountId, receiverId, payload } = message
    if (payload.encryptionType !== 'e2ee') return success(message)
    const options = { forceRefresh: isForWriter(payload) }
    const newest = await this.keyStore.peerLatest(userAccountId, receiverId, options)
    // The stored key is not used instead: a receiver who is known to have a new one could not read the message.
    if (!newest.ok) return newest
    if (newest.value.version === payload.targetKeyVersion) return success(message)
    const [opened] = await this.decryption.call([message], { localOnly: true })
    if (id === null || opened?.status !== 'success') return failed(new CryptoKeyMismatchFailure())
    const keys = newestKeys(receiverId)
    const sealed = await this.encryption.call(userAccountId, { payload: opened.message.payload, keys })
    return sealed.ok ? success(await this.messages.updateMessageValue(id, sealed.value)) : sealed
  }
}
