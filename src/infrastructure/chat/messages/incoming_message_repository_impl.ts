/*
 * Stores messages that have arrived, either as a plain list or as a delivery page, and returns
 * them as domain messages. Both ways first turn the messages into rows, which also checks their
 * account, then perform one database work, and pass its result through `read`. The time is read
 * here and handed over with the input. Only a delivery page can be refused as a whole.
 */
import type { SecureTimeService } from '@/application/device/secure_time_service'
import type { Guard } from '@/core/errors/guard'
import type { DeliveryPage } from '@/domain/chat/messages/delivery_page'
import {
  IncomingMessageRepository,
  type PersistedMessage,
} from '@/domain/chat/messages/incoming_message_repository'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { NewPrivateMessage } from '@/infrastructure/database/tables/private_messages'
import { ObsoleteWorkException, whileCurrent } from '@/platform/promises/while_current'
import type { StoredMessage } from './incoming_message_dao'
import { storeDelivery, storeReceived } from './message_work'
import { toPrivateMessageRow } from './private_message_mapper'
import type { PrivateMessageReader } from './private_message_reader'

/**
 * The common result of `storeReceived` and `storeDelivery`. `stored` can be shorter than the list
 * that was passed in, because messages that were deleted, cleared or expired are left out.
 */
interface StoredAll {
  readonly stored: readonly StoredMessage[]
  readonly collisions: number
}

export class IncomingMessageRepositoryImpl extends IncomingMessageRepository {
  constructor(
    private readonly database: AppDatabase,
    private readonly reader: PrivateMessageReader,
    private readonly time: SecureTimeService,
    private readonly guard: Guard,
  ) {
    super()
  }

  persistIncoming(accountId: string, messages: readonly PrivateMessage[]): Promise<PersistedMessage[]> {
    return this.guard.observe(
      () => this.store(accountId, messages),
      'IncomingMessageRepository.persistIncoming',
    )
  }

  persistDeliveryPage(
    page: DeliveryPage,
    messages: readonly PrivateMessage[],
    isCurrent: () => boolean,
  ): Promise<PersistedMessage[]> {
    const still = whileCurrent(isCurrent)
    const input = { page, received: this.toRows(page.accountId, messages) }
    const now = this.time.now()
    return this.guard.observe(async () => {
      // `still` wraps the work inside the transaction, so its exception leaves through the
      // transaction's callback and nothing of an unwanted page remains.
      const stored = await this.database.transaction(() =>
        still(this.database.perform(storeDelivery, { input, now })),
      )
      // Null means that the conversation has an unresolved control, such as a clear that the
      // server does not know yet. It ends like an unwanted page, so callers have one exception for
      // a page that was not stored.
      if (!stored) throw new ObsoleteWorkException('Pending conversation control')
      return this.read(stored)
    }, 'IncomingMessageRepository.persistDeliveryPage')
  }

  private async store(accountId: string, messages: readonly PrivateMessage[]): Promise<PersistedMessage[]> {
    const input = this.toRows(accountId, messages)
    return this.read(await this.database.perform(storeReceived, { input, now: this.time.now() }))
  }

  private toRows(accountId: string, messages: readonly PrivateMessage[]): NewPrivateMessage[] {
    // One message of another account rejects the whole list before any row is written.
    if (messages.some(({ userAccountId }) => userAccountId !== accountId)) {
      throw new Error('Wrong message account')
    }
    return messages.map(toPrivateMessageRow)
  }

  private read({ stored, collisions }: StoredAll): PersistedMessage[] {
    // A collision is reported but does not fail the call: the messages that could be stored are
    // still returned.
    if (collisions > 0) {
      this.guard.capture(new Error('Message identity collision'), 'IncomingMessageRepository', { collisions })
    }
    return stored.map((one) => ({ ...one, message: this.reader.read(one.message) }))
  }
}
