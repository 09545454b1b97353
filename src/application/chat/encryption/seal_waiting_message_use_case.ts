import { CryptoKeyMismatchFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import type { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import type { DecryptMessageListUseCase } from './decrypt_message_list_use_case'
import type { EncryptMessageUseCase } from './encrypt_message_use_case'
import { isForWriter, newestKeys } from './message_keys'

/** Seals a message for its receiver that was written when the receiver's key was not on this device. */
export class SealWaitingMessageUseCase {
  constructor(
    private readonly messages: Pick<PrivateMessageRepository, 'updateMessageValue'>,
    private readonly decryption: Pick<DecryptMessageListUseCase, 'call'>,
    private readonly encryption: Pick<EncryptMessageUseCase, 'call'>,
  ) {}

  /** Answers the message as it can be sent; null when it has gone meanwhile. */
  async call(message: PrivateMessage): Promise<Result<PrivateMessage | null>> {
    if (!isForWriter(message.payload)) return success(message)
    const [opened] = await this.decryption.call([message], { localOnly: true })
    if (message.id === null || opened?.status !== 'success') return failed(new CryptoKeyMismatchFailure())
    const { userAccountId, receiverId } = message
    const { payload } = opened.message
    const sealed = await this.encryption.call(userAccountId, { payload, keys: newestKeys(receiverId) })
    return sealed.ok ? success(await this.messages.updateMessageValue(message.id, sealed.value)) : sealed
  }
}
