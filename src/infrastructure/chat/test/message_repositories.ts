/*
 * Builds the whole set of message and chat repositories over one connection, so that tests can use
 * them together. All of them share one database, one clock and one guard, so what one repository
 * commits is visible to the others, and a test moves time for all of them by changing what its
 * clock answers. Errors that the guard captures are dropped here.
 */
import { DefaultGuard } from '@/core/errors/default_guard'
import { AppDatabase } from '@/infrastructure/database/app_database'
import type { Connection } from '@/platform/database/connection'
import { Transactions } from '@/platform/database/transactions'
import { ChatCommandRepositoryImpl } from '../changes/chat_command_repository_impl'
import { ChatMutationRepositoryImpl } from '../changes/chat_mutation_repository_impl'
import { ChatRepositoryImpl } from '../chats/chat_repository_impl'
import { ConversationSyncRepositoryImpl } from '../history/conversation_sync_repository_impl'
import { IncomingMessageRepositoryImpl } from '../messages/incoming_message_repository_impl'
import { OutboundMessageRepositoryImpl } from '../messages/outbound_message_repository_impl'
import { PrivateMessageReader } from '../messages/private_message_reader'
import { PrivateMessageRepositoryImpl } from '../messages/private_message_repository_impl'
import { SeenReceiptRepositoryImpl } from '../messages/seen_receipt_repository_impl'
import { TimedMessageRepositoryImpl } from '../messages/timed_message_repository_impl'

/**
 * Stands in for the application's time service; a test may return any value and change it between
 * calls.
 */
export interface Clock {
  now(): number
}

/** Creates the repositories of messages and chats, as at the start of the application. */
export function openRepositories(connection: Connection, clock: Clock) {
  const database = new AppDatabase(new Transactions(connection))
  const guard = new DefaultGuard({ capture: () => {} })
  // `as const` makes this a tuple. As an ordinary array it would lose its length and order, and
  // TypeScript would refuse to spread it into the constructors below.
  const needed = [database, new PrivateMessageReader(guard), clock, guard] as const
  return {
    messages: new PrivateMessageRepositoryImpl(...needed),
    incoming: new IncomingMessageRepositoryImpl(...needed),
    outbound: new OutboundMessageRepositoryImpl(...needed),
    receipts: new SeenReceiptRepositoryImpl(...needed),
    sync: new ConversationSyncRepositoryImpl(...needed),
    mutations: new ChatMutationRepositoryImpl(database, clock, guard),
    commands: new ChatCommandRepositoryImpl(database, clock, guard),
    timed: new TimedMessageRepositoryImpl(database, clock, guard),
    chats: new ChatRepositoryImpl(database, { getFileAccessToken: async () => '' }, clock, guard),
  }
}
/**
 * Derived from the function, so a repository added above appears here by itself.
 */
export type Repositories = ReturnType<typeof openRepositories>
