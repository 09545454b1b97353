import { FormatException } from '@/core/exceptions/format_exception'
import type { IncomingMessageRepository } from '@/domain/chat/messages/incoming_message_repository'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import { conversationOf, type PrivateMessage } from '@/domain/chat/messages/private_message'
import type { ReceivedKeyVersions } from '../encryption/received_key_versions'
import type { ReceivedSeenPrivateMessageUseCase } from './received_seen_private_message_use_case'

/** Stores messages that the account has sent from another device. */
export class SyncOwnPrivateMessageUseCase {
  constructor(
    private readonly messages: IncomingMessageRepository,
    private readonly keyVersions: Pick<ReceivedKeyVersions, 'note'>,
    private readonly seen: ReceivedSeenPrivateMessageUseCase,
  ) {}

  async call(message: PrivateMessage): Promise<void> {
    const { userAccountId: accountId, senderId, receiverId, messageId } = message
    if (senderId !== accountId || receiverId === accountId || !MessagePosition.keyOrNull(messageId)) {
      throw new FormatException('Invalid own-message account or identity.')
    }
    await this.messages.persistIncoming(accountId, [message])
    this.keyVersions.note(accountId, [message])
    if (messageId !== null) await this.seen.applyEarly(conversationOf(message), messageId)
  }
}
