/*
 * Lets a test end the application before a chosen database statement and start it again on the
 * same data. One in-memory connection plays the file and outlives every restart, while the
 * repositories are created anew for each life. All statements pass through the `execute` made by
 * `start`, which counts down the allowance set by `run` and refuses to work once it is used up.
 * `run` then tells a kill from a real error by the sign of that counter.
 */
import { DefaultGuard } from '@/core/errors/default_guard'
import { AppDatabase, appSchema } from '@/infrastructure/database/app_database'
import type { Connection, SqlValue } from '@/platform/database/connection'
import { MemoryConnection } from '@/platform/database/memory_connection'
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

export interface Clock {
  now(): number
}

/** The repositories of messages and chats, as the application has them between its start and its end. */
function openRepositories(connection: Connection, clock: Clock) {
  const database = new AppDatabase(new Transactions(connection))
  const guard = new DefaultGuard({ capture: () => {} })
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
export type Repositories = ReturnType<typeof openRepositories>

/** Can be killed before any statement. Its file keeps what was committed, and the next life begins with that. */
export class MortalApplication {
  private readonly file = new MemoryConnection(appSchema)
  /**
   * Number of the current life. Each `execute` remembers its own, which shows whether it belongs
   * to a life that has ended.
   */
  private life = 0
  /**
   * Statements that may still run. It falls below zero when a statement is refused, so negative
   * means killed; infinity stays infinity when decremented.
   */
  private statementsLeft = Number.POSITIVE_INFINITY
  private repositories: Repositories

  constructor(private readonly clock: Clock) {
    this.repositories = this.start()
  }

  /** Answers false when it was killed before the end, after so many statements. */
  async run(
    action: (repositories: Repositories) => Promise<unknown>,
    statementsLeft = Number.POSITIVE_INFINITY,
  ): Promise<boolean> {
    this.statementsLeft = statementsLeft
    try {
      await action(this.repositories)
    } catch (error) {
      // Zero or more means that no kill took place, so the error is the action's own and must
      // reach the test.
      if (this.statementsLeft >= 0) throw error
    }
    // The counter decides, not the error: an action that swallowed the failure of a killed
    // statement still counts as killed. One that needs exactly its allowance ends at zero and has
    // survived.
    const survived = this.statementsLeft >= 0
    // The limit is lifted before the restart, so that it does not reach into the next life.
    this.statementsLeft = Number.POSITIVE_INFINITY
    if (!survived) this.repositories = this.start()
    return survived
  }

  private start(): Repositories {
    const life = ++this.life
    // With an allowance of 2, the first two statements lower the counter to 1 and 0 and are
    // carried out. The third finds 0, rolls back the open transaction, leaves -1 and throws. Later
    // ones find a negative number and throw without another rollback. The rollback may fail when
    // no transaction is open, which is ignored.
    const execute = async (sql: string, values: readonly SqlValue[], transaction?: number) => {
      // The opening of a real file undoes what was not committed.
      if (this.statementsLeft-- === 0) await this.file.execute('ROLLBACK', []).catch(() => {})
      // The comparison of lives stops work that an ended life left running, even after the counter
      // was reset.
      if (this.statementsLeft < 0 || life !== this.life) throw new Error('The application was killed.')
      // Keeps equal transaction numbers of two lives apart on the shared connection: number 3
      // becomes 1000003 in the first life and 2000003 in the second. Statements without a
      // transaction pass through unchanged.
      return this.file.execute(sql, values, transaction && life * 1_000_000 + transaction)
    }
    return openRepositories({ execute }, this.clock)
  }
}
