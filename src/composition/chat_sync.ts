import { InboxReconciliationStore } from '@/application/abstractions/inbox_reconciliation_store'
import { OrdinaryDeliveryStore } from '@/application/abstractions/ordinary_delivery_store'
import { SecureTimeService } from '@/application/abstractions/secure_time_service'
import { Guard } from '@/core/errors/guard'
import { ChatCommandRepository } from '@/domain/repositories/chat_command_repository'
import { ChatMutationRepository } from '@/domain/repositories/chat_mutation_repository'
import { ConversationSyncRepository } from '@/domain/repositories/conversation_sync_repository'
import { TimedMessageRepository } from '@/domain/repositories/timed_message_repository'
import { AppDatabase } from '@/infrastructure/data_sources/local/database/app_database'
import { InboxReconciliationDao } from '@/infrastructure/data_sources/local/database/daos/conversation_list/inbox_reconciliation_dao'
import { OrdinaryDeliveryDao } from '@/infrastructure/data_sources/local/database/daos/delivery/ordinary_delivery_dao'
import { ChatCommandRepositoryImpl } from '@/infrastructure/repositories/chat_command_repository_impl'
import { ChatMutationRepositoryImpl } from '@/infrastructure/repositories/chat_mutation_repository_impl'
import { ConversationSyncRepositoryImpl } from '@/infrastructure/repositories/conversation_sync_repository_impl'
import { PrivateMessageReader } from '@/infrastructure/repositories/private_message_reader'
import { ReplyRemovals } from '@/infrastructure/repositories/reply_removals'
import { TimedMessageRepositoryImpl } from '@/infrastructure/repositories/timed_message_repository_impl'
import type { Subsystem } from './subsystem'

/** What this device knows of the server's side of each conversation. */
export const chatSync: Subsystem = {
  register(services) {
    services.add(OrdinaryDeliveryStore, (get) => new OrdinaryDeliveryDao(get(AppDatabase)))
    services.add(
      InboxReconciliationStore,
      (get) => new InboxReconciliationDao(get(AppDatabase), get(SecureTimeService)),
    )
    services.add(
      ConversationSyncRepository,
      (get) =>
        new ConversationSyncRepositoryImpl(
          get(AppDatabase),
          get(PrivateMessageReader),
          get(SecureTimeService),
          get(Guard),
        ),
    )
    services.addClass(ReplyRemovals)
    services.add(
      ChatMutationRepository,
      (get) =>
        new ChatMutationRepositoryImpl(
          get(AppDatabase),
          get(ReplyRemovals),
          get(SecureTimeService),
          get(Guard),
        ),
    )
    services.add(
      TimedMessageRepository,
      (get) =>
        new TimedMessageRepositoryImpl(
          get(AppDatabase),
          get(ReplyRemovals),
          get(SecureTimeService),
          get(Guard),
        ),
    )
    services.add(
      ChatCommandRepository,
      (get) => new ChatCommandRepositoryImpl(get(AppDatabase), get(SecureTimeService), get(Guard)),
    )
  },
}
