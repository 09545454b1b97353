import type { SecureTimeService } from '@/application/abstractions/secure_time_service'
import type { Guard } from '@/core/errors/guard'
import { changePrivateMessage, type PrivateMessage } from '@/domain/entities/private_messages/private_message'
import {
  IncomingMessageRepository,
  type PersistedMessage,
} from '@/domain/repositories/incoming_message_repository'
import type { AppDatabase } from '@/infrastructure/data_sources/local/database/app_database'
import { storeReceived } from '@/infrastructure/data_sources/local/database/daos/private_messages/incoming_message_dao'
import { toPrivateMessageRow } from '@/infrastructure/mappers/private_message_mapper'
import type { PrivateMessageReader } from './private_message_reader'

export class IncomingMessageRepositoryImpl extends IncomingMessageRepository {
  constructor(
    private readonly database: AppDatabase,
    private readonly reader: PrivateMessageReader,
    private readonly time: SecureTimeService,
    private readonly guard: Guard,
  ) {
    super()
  }

  persistIncoming(message: PrivateMessage): Promise<PersistedMessage> {
    return this.guard.observe(async () => {
      const [stored] = await this.store([message])
      return stored ?? { inserted: false, message: changePrivateMessage(message, { isDeleted: true }) }
    }, 'IncomingMessageRepository.persistIncoming')
  }

  persistIncomingBatch(accountId: string, messages: readonly PrivateMessage[]): Promise<PersistedMessage[]> {
    return this.guard.observe(async () => {
      const isForAccount = ({ userAccountId, receiverId, senderId }: PrivateMessage) =>
        userAccountId === accountId && receiverId === accountId && senderId !== accountId
      if (!messages.every(isForAccount)) throw new Error('Wrong offline message account')
      return this.store(messages)
    }, 'IncomingMessageRepository.persistIncomingBatch')
  }

  private async store(messages: readonly PrivateMessage[]): Promise<PersistedMessage[]> {
    const input = { messages: messages.map(toPrivateMessageRow), now: this.time.now() }
    const stored = await this.database.perform(storeReceived, input)
    return stored.flatMap((row) => (row ? { ...row, message: this.reader.read(row.message) } : []))
  }
}
