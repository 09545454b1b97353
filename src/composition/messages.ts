import { SecureTimeService } from '@/application/abstractions/secure_time_service'
import { Guard } from '@/core/errors/guard'
import { IncomingMessageRepository } from '@/domain/repositories/incoming_message_repository'
import { OutboundMessageRepository } from '@/domain/repositories/outbound_message_repository'
import { PrivateMessageRepository } from '@/domain/repositories/private_message_repository'
import { SeenReceiptRepository } from '@/domain/repositories/seen_receipt_repository'
import { AppDatabase } from '@/infrastructure/data_sources/local/database/app_database'
import { IncomingMessageRepositoryImpl } from '@/infrastructure/repositories/incoming_message_repository_impl'
import { OutboundMessageRepositoryImpl } from '@/infrastructure/repositories/outbound_message_repository_impl'
import { PrivateMessageReader } from '@/infrastructure/repositories/private_message_reader'
import { PrivateMessageRepositoryImpl } from '@/infrastructure/repositories/private_message_repository_impl'
import { SeenReceiptRepositoryImpl } from '@/infrastructure/repositories/seen_receipt_repository_impl'
import type { Lookup } from '@/platform/service_locator/service_locator'
import type { Subsystem } from './subsystem'

/** Private messages on this device. */
export const messages: Subsystem = {
  register(services) {
    services.addClass(PrivateMessageReader, Guard)
    services.add(PrivateMessageRepository, (get) => new PrivateMessageRepositoryImpl(...needed(get)))
    services.add(IncomingMessageRepository, (get) => new IncomingMessageRepositoryImpl(...needed(get)))
    services.add(OutboundMessageRepository, (get) => new OutboundMessageRepositoryImpl(...needed(get)))
    services.add(SeenReceiptRepository, (get) => new SeenReceiptRepositoryImpl(...needed(get)))
  },
}

const needed = (get: Lookup) =>
  [get(AppDatabase), get(PrivateMessageReader), get(SecureTimeService), get(Guard)] as const
