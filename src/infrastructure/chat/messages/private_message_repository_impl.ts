import type { Observable } from 'rxjs'
import type { SecureTimeService } from '@/application/device/secure_time_service'
import type { Guard } from '@/core/errors/guard'
import type { Conversation } from '@/domain/chat/chats/conversation'
import { type PayloadMessage, payloadToJsonText } from '@/domain/chat/messages/payload_message'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import {
  type MediaPageQuery,
  type MessagePageOptions,
  PrivateMessageRepository,
  type UnreadMessage,
} from '@/domain/chat/messages/private_message_repository'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { PrivateMessageRow } from '@/infrastructure/database/tables/private_messages'
import { LocalUnreadProjection } from '../delivery/local_unread_projection'
import { MessagePageDao } from './message_page_dao'
import { addDraft } from './message_work'
import { PrivateMessageDao } from './private_message_dao'
import { toPrivateMessageRow } from './private_message_mapper'
import type { PrivateMessageReader } from './private_message_reader'

export class PrivateMessageRepositoryImpl extends PrivateMessageRepository {
  private readonly messages: PrivateMessageDao
  private readonly pages: MessagePageDao
  private readonly unread: LocalUnreadProjection

  constructor(
    private readonly database: AppDatabase,
    private readonly reader: PrivateMessageReader,
    private readonly time: SecureTimeService,
    private readonly guard: Guard,
  ) {
    super()
    this.messages = new PrivateMessageDao(database)
    this.pages = new MessagePageDao(database)
    this.unread = new LocalUnreadProjection(database)
  }

  findByLocalId(localId: number): Promise<PrivateMessage | null> {
    return this.readOne('findByLocalId', () => this.messages.findByLocalId(localId))
  }

  findByMessageId(accountId: string, messageId: string | null): Promise<PrivateMessage | null> {
    return this.readOne('findByMessageId', () => this.messages.findByMessageId(accountId, messageId))
  }

  getMessages(conversation: Conversation, options?: MessagePageOptions): Promise<PrivateMessage[]> {
    return this.readAll('getMessages', () => this.pages.getMessages(conversation, this.time.now(), options))
  }

  getMediaMessages(query: MediaPageQuery): Promise<PrivateMessage[]> {
    return this.readAll('getMediaMessages', () => this.pages.getMediaMessages(query, this.time.now()))
  }

  getUnreadCount(conversation: Conversation, clearedAfterMillis: number | null = null): Promise<number> {
    return this.run('getUnreadCount', () =>
      this.unread.count(conversation, this.time.now(), clearedAfterMillis),
    )
  }

  getFirstUnread(conversation: Conversation): Promise<UnreadMessage | null> {
    return this.run('getFirstUnread', () => this.unread.first(conversation, this.time.now()))
  }

  getReplyTargets(conversation: Conversation, messageIds: Iterable<string>): Promise<PrivateMessage[]> {
    return this.readAll('getReplyTargets', () =>
      this.pages.getReplyTargets(conversation, messageIds, this.time.now()),
    )
  }

  getGone(conversation: Conversation, messageIds: Iterable<string>): Promise<ReadonlySet<string>> {
    return this.run('getGone', () => this.pages.getGone(conversation, messageIds, this.time.now()))
  }

  get changedIds(): Observable<ReadonlySet<number>> {
    return this.database.watchRows('private_messages')
  }

  getVisible(conversation: Conversation, localIds: Iterable<number>): Promise<PrivateMessage[]> {
    return this.readAll('getVisible', () => this.pages.getVisible(conversation, localIds, this.time.now()))
  }

  add(message: PrivateMessage, wordsIds?: readonly string[]): Promise<PrivateMessage> {
    const input = { draft: toPrivateMessageRow(message), wordsIds }
    return this.run('add', async () =>
      this.reader.read(await this.database.perform(addDraft, { input, now: this.time.now() })),
    )
  }

  updateMessageValue(localId: number, value: PayloadMessage): Promise<PrivateMessage | null> {
    return this.readOne('updateMessageValue', () =>
      this.messages.updateValue(localId, payloadToJsonText(value)),
    )
  }

  deleteMessagesBeforeForChat(conversation: Conversation, sentBefore: number): Promise<number> {
    return this.run('deleteMessagesBeforeForChat', () =>
      this.messages.deleteMessagesBeforeForChat(conversation, sentBefore),
    )
  }

  private readOne(
    operation: string,
    find: () => Promise<PrivateMessageRow | null>,
  ): Promise<PrivateMessage | null> {
    return this.run(operation, async () => this.reader.readOrNull(await find()))
  }

  private readAll(operation: string, find: () => Promise<PrivateMessageRow[]>): Promise<PrivateMessage[]> {
    return this.run(operation, async () => (await find()).map((row) => this.reader.read(row)))
  }

  private run<T>(operation: string, action: () => Promise<T>): Promise<T> {
    return this.guard.observe(action, `PrivateMessageRepository.${operation}`)
  }
}
