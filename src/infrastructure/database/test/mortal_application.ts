import type { Connection, SqlValue } from '@/platform/database/connection'
import { MemoryConnection } from '@/platform/database/memory_connection'
import { appSchema } from '../app_database'

/**
 * Simulates an application that can be killed before any database statement. The next start finds only what was
 * committed.
 */
export class MortalApplication<Repositories> {
  private readonly file = new MemoryConnection(appSchema)
  private life = 0
  private statementsLeft = Number.POSITIVE_INFINITY
  private repositories: Repositories

  /** `open` creates the repositories that the application uses from its start to its end. */
  constructor(private readonly open: (connection: Connection) => Repositories) {
    this.repositories = this.start()
  }

  /** Returns false if the application was killed before the action ended, after `statementsLeft` statements. */
  async run(
    action: (repositories: Repositories) => Promise<unknown>,
    statementsLeft = Number.POSITIVE_INFINITY,
  ): Promise<boolean> {
    this.statementsLeft = statementsLeft
    try {
      await action(this.repositories)
    } catch (error) {
      if (this.statementsLeft >= 0) throw error
    }
    const survived = this.statementsLeft >= 0
    this.statementsLeft = Number.POSITIVE_INFINITY
    if (!survived) this.repositories = this.start()
    return survived
  }

  private start(): Repositories {
    const life = ++this.life
    const execute = async (sql: string, values: readonly SqlValue[], transaction?: number) => {
      // Imitates SQLite, which rolls back what was not committed when it opens a real file after a crash.
      if (this.statementsLeft-- === 0) await this.file.execute('ROLLBACK', []).catch(() => {})
      if (this.statementsLeft < 0 || life !== this.life) throw new Error('The application was killed.')
      return this.file.execute(sql, values, transaction && life * 1_000_000 + transaction)
    }
    return this.open({ execute })
  }
}
