import { TimeoutError } from 'rxjs'
import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import { type Result, success } from '@/core/errors/result'
import { NetworkException } from '@/core/exceptions/server_exception'
import type { JsonReader, JsonRecord } from '@/core/json/json_reader'
import { within } from '@/platform/promises/within'
import type { StoredDocument, WorkoutDocumentDao } from './workout_document_dao'

/** In milliseconds: how long a page waits for a slow network before it shows the stored answer. */
const moment = 1000
/** In milliseconds: how long `find` waits, because an athlete in a gym would not wait longer. */
const patience = 5000

/** `others`: keys of further stored answers that contain the same data, and perhaps more. */
type Question<T> = readonly [
  keys: readonly [key: string, ...others: string[]],
  ask: () => Promise<JsonRecord>,
  read: JsonReader<T>,
]

/** Stores answers of the fitness service, so that they are available offline once they were received. */
export class StoredAnswers {
  /** The running requests, the earliest first. */
  private readonly underway = new Set<{ readonly place: string; isOvertaken: boolean }>()

  constructor(
    private readonly documents: Pick<WorkoutDocumentDao, 'get' | 'save' | 'change'>,
    private readonly guard: Pick<Guard, 'runAsync' | 'runBoundary'>,
  ) {}

  /**
   * For pages. Asks the service and stores its answer. If no answer comes within a moment, or there is no network,
   * returns the stored one; a late answer then follows as `later`. After a refusal, the stored answer is not used.
   * `show` converts an answer for the page. `showWithout` returns what the page can show without an answer, or null; if
   * `isLate` is true, an answer may still come.
   */
  async read<T, Shown>(
    context: string,
    question: Question<T>,
    show: (answer: T) => Promise<Shown>,
    showWithout: (isLate: boolean) => Promise<Shown | null> = async () => null,
  ): Promise<Result<Shown>> {
    const told = await this.guard.runAsync(
      async () => {
        const { answer, value, isLate } = await this.askFor(moment, question)
        const shown = value === null ? await showWithout(isLate) : await show(value)
        if (shown === null) return { shown: await show(await answer), late: null }
        return { shown, late: isLate ? answer : null }
      },
      { context },
    )
    if (!told.ok) return told
    const { shown, late } = told.value
    if (!late) return success(shown)
    return { ...success(shown), later: this.guard.runAsync(async () => show(await late), { context }) }
  }

  /**
   * For data that the caller can do without: returns null if no answer comes in time and none is stored. Throws after
   * any other failure, such as a refusal.
   */
  async find<T>(...question: Question<T>): Promise<{ value: T; isStored: boolean } | null> {
    const { answer, value, isStored } = await this.askFor(patience, question)
    if (!isStored) return { value: await answer, isStored }
    return value === null ? null : { value, isStored }
  }

  /**
   * Stores the service's present answer for later use. Throws if the request fails, or if the answer cannot be stored.
   */
  renew<T>([keys, ask, read]: Question<T>): Promise<T> {
    return this.askAndStore(AccountContext.currentId, keys[0], ask, read, { isForLater: true })
  }

  /**
   * Updates the stored answers whose keys begin with the prefix, after the service has accepted a change. Answers to
   * earlier requests are not stored any more, because they may be from before the change.
   */
  async amend(
    prefix: string,
    change: (answers: readonly StoredDocument[]) => readonly StoredDocument[],
  ): Promise<void> {
    const accountId = AccountContext.currentId
    for (const question of this.underway) {
      if (question.place.startsWith(`${accountId}/${prefix}`)) question.isOvertaken = true
    }
    await this.guard.runBoundary(
      () => this.documents.change(accountId, prefix, change),
      'StoredAnswers.amend',
    )
  }

  /**
   * `value` is the service's answer or, if this is late or there is no network, the stored one. It is null if none is
   * stored, or if the request has failed for another reason.
   */
  private async askFor<T>(
    milliseconds: number,
    [keys, ask, read]: Question<T>,
  ): Promise<{ answer: Promise<T>; value: T | null; isStored: boolean; isLate: boolean }> {
    const accountId = AccountContext.currentId
    const answer = this.askAndStore(accountId, keys[0], ask, read)
    // Prevents an unhandled rejection, because perhaps nobody waits for the answer any more.
    answer.catch(() => undefined)
    try {
      return { answer, value: await within(milliseconds, answer), isStored: false, isLate: false }
    } catch (error) {
      const isLate = error instanceof TimeoutError
      const isStored = isLate || error instanceof NetworkException
      const stored = isStored ? await this.findStored(accountId, keys) : null
      return { answer, value: stored && read(stored), isStored, isLate }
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
    { isForLater = false } = {},
  ): Promise<T> {
    const question = { place: `${accountId}/${key}`, isOvertaken: false }
    this.underway.add(question)
    try {
      const answer = await ask()
      // Read before it is stored, so that an unreadable answer never replaces a readable one.
      const value = read(answer)
      // The answer to an earlier request, for example from before a payment, must not replace the answer to a later
      // one.
      if (question.isOvertaken) return value
      for (const earlier of this.underway) {
        if (earlier === question) break
        if (earlier.place === question.place) earlier.isOvertaken = true
      }
      const save = () => this.documents.save(accountId, key, answer)
      // If the answer cannot be stored, for example on a full disk, it is returned all the same, unless it was fetched
      // for later use.
      await (isForLater ? save() : this.guard.runBoundary(save, 'StoredAnswers.save'))
      return value
    } finally {
      this.underway.delete(question)
    }
  }
}
