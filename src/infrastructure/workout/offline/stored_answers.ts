import { TimeoutError } from 'rxjs'
import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import { NetworkException } from '@/core/exceptions/server_exception'
import type { JsonReader, JsonRecord } from '@/core/json/json_reader'
import { within } from '@/platform/promises/within'
import type { WorkoutDocumentDao } from './workout_document_dao'

/** A weak network lets a request hang for long; somebody in a gym does not wait for it. */
const patience = 5000

/** Answers of the fitness service that are there without a network too, once they were received. */
export class StoredAnswers {
  constructor(
    private readonly documents: Pick<WorkoutDocumentDao, 'get' | 'save'>,
    private readonly guard: Pick<Guard, 'runBoundary'>,
  ) {}

  /**
   * Asks the service and stores its answer as received. When none comes, or none in time, the stored one is read; the
   * late one is stored when it comes. A refusal is an answer: it is thrown. `others` are keys under which the same can
   * be found, and more.
   */
  async read<T>(
    keys: readonly [key: string, ...others: string[]],
    ask: () => Promise<JsonRecord>,
    read: JsonReader<T>,
  ): Promise<T> {
    const { answer, found } = await this.askInTime(keys, ask, read)
    return found ? found.value : answer
  }

  /** The same for what one can do without: null when nothing is stored either. */
  async find<T>(
    keys: readonly [key: string, ...others: string[]],
    ask: () => Promise<JsonRecord>,
    read: JsonReader<T>,
  ): Promise<{ value: T; isStored: boolean } | null> {
    return (await this.askInTime(keys, ask, read)).found
  }

  private async askInTime<T>(
    [key, ...others]: readonly [key: string, ...others: string[]],
    ask: () => Promise<JsonRecord>,
    read: JsonReader<T>,
  ): Promise<{ answer: Promise<T>; found: { value: T; isStored: boolean } | null }> {
    const accountId = AccountContext.currentId
    const answer = this.askAndStore(accountId, key, ask, read)
    try {
      return { answer, found: { value: await within(patience, answer), isStored: false } }
    } catch (error) {
      if (!(error instanceof NetworkException || error instanceof TimeoutError)) throw error
      // Perhaps nobody waits any more: the next reading asks again.
      answer.catch(() => undefined)
      const stored = await this.findStored(accountId, [key, ...others])
      return { answer, found: stored && { value: read(stored), isStored: true } }
    }
  }

  private async findStored(accountId: string, keys: readonly string[]): Promise<JsonRecord | null> {
    for (const key of keys) {
      const stored = await this.documents.get(accountId, key)
      if (stored) return stored
    }
    return null
  }

  private async askAndStore<T>(
    accountId: string,
    key: string,
    ask: () => Promise<JsonRecord>,
    read: JsonReader<T>,
  ): Promise<T> {
    const answer = await ask()
    // What cannot be read must not take the place of what can.
    const value = read(answer)
    // A full disk must not keep back what was received.
    await this.guard.runBoundary(() => this.documents.save(accountId, key, answer), 'StoredAnswers.save')
    return value
  }
}
