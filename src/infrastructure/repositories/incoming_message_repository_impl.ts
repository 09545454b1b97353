import type { SecureTimeService } from '@/application/abstractions/secure_time_service'
import type { Guard } from '@/core/errors/guard'
import { whileCurrent } from '@/core/helpers/while_current'
import type { DeliveryPage } from '@/domain/entities/private_messages/delivery_page'
import { changePrivateMessage, type PrivateMessage } from '@/domain/entities/private_messages/private_message'
import {
  IncomingMessageRepository,
  type PersistedMessage,
} from '@/domain/repositories/incoming_message_repository'
import type { AppDatabase } from '@/infrastructure/data_sources/local/database/app_database'
import { ChatControlDao } from '@/infrastructure/data_sources/local/database/daos/chat_controls/chat_control_dao'
import { OrdinaryDeliveryDao } from '@/infrastructure/data_sources/local/database/daos/delivery/ordinary_delivery_dao'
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
      refuseForeign(accountId, messages)
      return this.store(messages)
    }, 'IncomingMessageRepository.persistIncomingBatch')
  }

  persistDeliveryPage(
    page: DeliveryPage,
    messages: readonly PrivateMessage[],
    isCurrent: () => boolean,
  ): Promise<PersistedMessage[]> {
    const still = whileCurrent(isCurrent)
    return this.guard.observe(async () => {
      refuseForeign(page.accountId, messages)
      return this.database.transaction(async () => {
        await still(new ChatControlDao(this.database).refuseUnresolvedControl(page))
        const stored = await still(this.store(messages))
        await still(new OrdinaryDeliveryDao(this.database).notePage(page))
        return stored
      })
    }, 'IncomingMessageRepository.persistDeliveryPage')
  }

  private async store(messages: readonly PrivateMessage[]): Promise<PersistedMessage[]> {
    const input = { messages: messages.map(toPrivateMessageRow), now: this.time.now() }
    const stored = await this.database.perform(storeReceived, input)
    return stored.flatMap((row) => (row ? { ...row, message: this.reader.read(row.message) } : []))
  }
}

function refuseForeign(accountId: string, messages: readonly PrivateMessage[]): void {
  const isForAccount = ({ userAccountId, receiverId, senderId }: PrivateMessage) =>
    userAccountId === accountId && receiverId === accountId && senderId !== accountId
  if (!messages.every(isForAccount)) throw new Error('Wrong offline message account')
}
