import { SecureTimeService } from '@/application/device/secure_time_service'
import type { Subsystem } from '@/composition/subsystem'
import { Guard } from '@/core/errors/guard'
import { IncomingMessageRepository } from '@/domain/chat/messages/incoming_message_repository'
import { OutboundMessageRepository } from '@/domain/chat/messages/outbound_message_repository'
import { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import { SeenReceiptRepository } from '@/domain/chat/messages/seen_receipt_repository'
import { IncomingMessageRepositoryImpl } from '@/infrastructure/chat/messages/incoming_message_repository_impl'
import { OutboundMessageRepositoryImpl } from '@/infrastructure/chat/messages/outbound_message_repository_impl'
import { PrivateMessageReader } from '@/infrastructure/chat/messages/private_message_reader'
import { PrivateMessageRepositoryImpl } from '@/infrastructure/chat/messages/private_message_repository_impl'
import { SeenReceiptRepositoryImpl } from '@/infrastructure/chat/messages/seen_receipt_repository_impl'
import { AppDatabase } from '@/infrastructure/database/app_database'
import type { Lookup } from '@/platform/service_locator/service_locator'

/** The storage of private messages on this device. */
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
