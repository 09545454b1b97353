import { TimeoutError } from 'rxjs'
import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import { type Result, success } from '@/core/errors/result'
import { NetworkException } from '@/core/exceptions/server_exception'
import type { JsonReader, JsonRecord } from '@/core/json/json_reader'
import { within } from '@/platform/promises/within'
import type { WorkoutDocumentDao } from './workout_document_dao'

/** A weak network lets a request hang for long. A page waits so many milliseconds before it shows what is stored … */
const moment = 1000
/** … and this long what is decided by the answer once. Somebody in a gym does not wait for more. */
const patience = 5000

/** `others` are keys under which the same can be found, and more. */
type Question<T> = readonly [
  keys: readonly [key: string, ...others: string[]],
  ask: () => Promise<JsonRecord>,
  read: JsonReader<T>,
]

/** Answers of the fitness service that are there without a network too, once they were received. */
export class StoredAnswers {
  /** Questions on their way, the earliest first. */
  private readonly underway = new Set<{ readonly place: string; isOvertaken: boolean }>()

  constructor(
    private readonly documents: Pick<WorkoutDocumentDao, 'get' | 'save'>,
    private readonly guard: Pick<Guard, 'runAsync' | 'runBoundary'>,
  ) {}

  /**
   * For pages. Asks the service and stores its answer as received. When none comes, or none in a moment, the stored one
   * is read; the late one then follows as `later`. A refusal is an answer. `show` makes of it what the page gets, and
   * `showWithout` what can be shown when neither is there, perhaps only not yet (`isLate`): null for nothing.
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

  /** For what one can do without, and is asked once: null when nothing is stored either. Throws a refusal. */
  async find<T>(...question: Question<T>): Promise<{ value: T; isStored: boolean } | null> {
    const { answer, value, isStored } = await this.askFor(patience, question)
    if (!isStored) return { value: await answer, isStored }
    return value === null ? null : { value, isStored }
  }

  /** For later: stores what the service says now. Throws when it says nothing, or where there is no room for it. */
  renew<T>([keys, ask, read]: Question<T>): Promise<T> {
    return this.askAndStore(AccountContext.currentId, keys[0], ask, read, { isForLater: true })
  }

  /** `value` is null after a refusal, with which `answer` has ended, and when nothing is stored. */
  private async askFor<T>(
    milliseconds: number,
    [keys, ask, read]: Question<T>,
  ): Promise<{ answer: Promise<T>; value: T | null; isStored: boolean; isLate: boolean }> {
    const accountId = AccountContext.currentId
    const answer = this.askAndStore(accountId, keys[0], ask, read)
    // Perhaps nobody waits any more: the next reading asks again.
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
      // What cannot be read must not take the place of what can.
      const value = read(answer)
      // Nor what was asked for earlier, perhaps before a payment, that of what is true now.
      if (question.isOvertaken) return value
      for (const earlier of this.underway) {
        if (earlier === question) break
        if (earlier.place === question.place) earlier.isOvertaken = true
      }
      const save = () => this.documents.save(accountId, key, answer)
      // A full disk must not keep back what was received.
      await (isForLater ? save() : this.guard.runBoundary(save, 'StoredAnswers.save'))
      return value
    } finally {
      this.underway.delete(question)
    }
  }
}
