/*
 * Converts between stored private messages and the media descriptions held in their payload
 * content. Reading decrypts a batch, then parses each message on its own, so one unreadable
 * message becomes a failure in its place while the others still succeed. Saving runs the other
 * way: write the description into a copy of the payload, encrypt that if needed, then update the
 * stored message.
 */
import type { DecryptMessageListUseCase } from '@/application/chat/encryption/decrypt_message_list_use_case'
import type { EncryptMessageUseCase } from '@/application/chat/encryption/encrypt_message_use_case'
import { keysOf } from '@/application/chat/encryption/message_keys'
import { CryptoKeyMismatchFailure, ValidationFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import { conversationOf, type PrivateMessage } from '@/domain/chat/messages/private_message'
import type { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import { type MediaMessage, parseMediaMessage, writeMediaMessage } from '@/domain/media/media_message'

/** Reads and changes the descriptions of files in stored messages. They are encrypted if the message is. */
export class MediaMessageStore {
  constructor(
    private readonly messages: Pick<PrivateMessageRepository, 'updateMessageValue'>,
    private readonly decryption: Pick<DecryptMessageListUseCase, 'call'>,
    private readonly encryption: Pick<EncryptMessageUseCase, 'call'>,
  ) {}

  /** `localOnly`: without asking the service for keys. */
  async read(message: PrivateMessage, options?: { localOnly?: boolean }): Promise<Result<MediaMessage>> {
    const [media] = await this.readAll([message], options)
    // An empty decryption result leaves `media` undefined, which is reported as a damaged file.
    return media ?? failed(new ValidationFailure('errors.file_damaged'))
  }

  /** Returns the results in the order of the messages. */
  async readAll(
    messages: readonly PrivateMessage[],
    options?: { localOnly?: boolean },
  ): Promise<Result<MediaMessage>[]> {
    const opened = await this.decryption.call(messages, options)
    return opened.map(({ status, message }) => {
      // Every status but success becomes the same key failure, and the content is not parsed.
      if (status !== 'success') return failed(new CryptoKeyMismatchFailure())
      const media = parseMediaMessage(message.payload.content, message.type)
      return media ? success(media) : failed(new ValidationFailure('errors.file_damaged'))
    })
  }

  /** Only for a message that has not been sent yet: the change is not sent to anybody. */
  async save(message: PrivateMessage, media: MediaMessage): Promise<Result<void>> {
    const plain = { ...message.payload, content: writeMediaMessage(media) }
    // The payload's own encryption type decides, so an encrypted message stays encrypted. If
    // sealing fails, the stored message keeps its old content.
    const sealed = plain.encryptionType === 'e2ee' ? await this.seal(message, plain) : success(plain)
    if (!sealed.ok) return sealed
    // With a null id, nothing is written and the result is the same `errors.not_found` as for an
    // update that returns false.
    const isStored = message.id !== null && (await this.messages.updateMessageValue(message.id, sealed.value))
    return isStored ? success() : failed(new ValidationFailure('errors.not_found'))
  }

  private seal(message: PrivateMessage, payload: PrivateMessage['payload']) {
    const keys = keysOf(conversationOf(message), message.senderId, payload)
    return this.encryption.call(message.userAccountId, { payload, keys })
  }
}
