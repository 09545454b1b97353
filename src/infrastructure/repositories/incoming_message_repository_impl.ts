import type { SecureTimeService } from '@/application/abstractions/secure_time_service'
import type { Guard } from '@/core/errors/guard'
import { whileCurrent } from '@/core/helpers/while_current'
import type { DeliveryPage } from '@/domain/entities/private_messages/delivery_page'
import type { PrivateMessage } from '@/domain/entities/private_messages/private_message'
import {
  IncomingMessageRepository,
  type PersistedMessages,
} from '@/domain/repositories/incoming_message_repository'
import type { AppDatabase } from '@/infrastructure/data_sources/local/database/app_database'
import { ChatControlDao } from '@/infrastructure/data_sources/local/database/daos/chat_controls/chat_control_dao'
import { OrdinaryDeliveryDao } from '@/infrastructure/data_sources/local/database/daos/delivery/ordinary_delivery_dao'
import { storeReceived } from '@/infrastructure/data_sources/local/database/daos/private_messages/message_work'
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

  persistIncoming(accountId: string, messages: readonly PrivateMessage[]): Promise<PersistedMessages> {
    return this.guard.observe(
      () => this.store(accountId, messages),
      'IncomingMessageRepository.persistIncoming',
    )
  }

  persistDeliveryPage(
    page: DeliveryPage,
    messages: readonly PrivateMessage[],
    isCurrent: () => boolean,
  ): Promise<PersistedMessages> {
    const still = whileCurrent(isCurrent)
    return this.guard.observe(async () => {
      return this.database.transaction(async () => {
        await still(new ChatControlDao(this.database).refuseUnresolvedControl(page))
        const stored = await still(this.store(page.accountId, messages))
        await still(new OrdinaryDeliveryDao(this.database).notePage(page))
        return stored
      })
    }, 'IncomingMessageRepository.persistDeliveryPage')
  }

  private async store(accountId: string, messages: readonly PrivateMessage[]): Promise<PersistedMessages> {
    if (messages.some(({ userAccountId }) => userAccountId !== accountId)) {
      throw new Error('Wrong message account')
    }
    const input = messages.map(toPrivateMessageRow)
    const { stored, chats } = await this.database.perform(storeReceived, { input, now: this.time.now() })
    return { messages: stored.map((one) => ({ ...one, message: this.reader.read(one.message) })), chats }
  }
}
