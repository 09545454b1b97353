import { StorageFailure, ValidationFailure } from '@/core/errors/failure'
import { failed, type Result } from '@/core/errors/result'
import type { ChatRepository } from '@/domain/chat/chats/chat_repository'
import type { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import { type FileOperationMetadata, localMessageIdOf } from '@/domain/media/file_operation'

/** Returns a token with which the account can download the file of a message for a short time. */
export class GetMessageFileTokenUseCase {
  constructor(
    private readonly messages: Pick<PrivateMessageRepository, 'findByLocalId'>,
    private readonly chats: Pick<ChatRepository, 'getFileAccessToken'>,
  ) {}

  async call(file: FileOperationMetadata): Promise<Result<string>> {
    try {
      const localId = localMessageIdOf({ ...file, id: file.accessAttachmentId ?? file.id })
      const message = localId === null ? null : await this.messages.findByLocalId(localId)
      if (!message) return failed(new ValidationFailure(undefined, 'The file belongs to no message'))
      const { senderId, messageId } = message
      const { fileId, requestSource } = file
      return await this.chats.getFileAccessToken({ senderId, messageId, fileId }, requestSource)
    } catch {
      // The repository has already reported the error.
      return failed(new StorageFailure())
    }
  }
}
