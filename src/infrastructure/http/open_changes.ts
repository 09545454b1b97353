import { AccountContext } from '@/core/context/account_context'
import {
  AuthenticationException,
  ForbiddenException,
  NetworkException,
  RateLimitException,
  UnansweredException,
  ValidationException,
} from '@/core/exceptions/server_exception'
import { type JsonRecord, parseJson, record } from '@/core/json/json_reader'
import type { Page } from '@/core/json/page'
import type { TextKey } from '@/core/texts/text_table'
import { AsyncMutex } from '@/platform/promises/async_mutex'
import type { OpenChange, OpenChangeStore } from './open_change_store'

interface Wish<Answer> {
  /**
   * Identifies what is being changed ("movement/{category}"). An open change with this name is settled, if possible,
   * before the next one is sent.
   */
  readonly name: string
  /** Everything that the user wants, as JSON data. A repeated attempt is recognised by it, even after a restart. */
  readonly wanted: JsonRecord
  /**
   * Whether `wanted` contains personal data, typed or measured. Such a change is deleted from the device when the user
   * signs out.
   */
  readonly isPersonal: boolean
  /**
   * Keeps the change open after its answer, until it is closed: the application may end before the user has seen the
   * answer, and the user would then try again. Returns the id of the created object.
   */
  readonly staysOpen?: (answer: Answer) => string
}

/** For services with idempotency keys: they carry out each key only once, and answer again with the same object. */
export interface KeyedChange<Answer> extends Wish<Answer> {
  /** The key for a new change. A repeated change is sent with its earlier key. */
  readonly key: string
  readonly send: (key: string) => Promise<Answer>
  /** Whether the object in the answer to a repeated key has ended since. Then the user wants a new one. */
  readonly isOver: (answer: Answer) => boolean
  /** Asks the service whether an earlier, different change with this name, which is still open, was carried out. */
  readonly wasDone: (wanted: JsonRecord) => Promise<boolean>
  /**
   * The error that tells the user, once, that the earlier change was carried out. Otherwise the user would get both.
   */
  readonly refusal: TextKey
}

/** For services without idempotency keys. */
export interface SoughtChange<Answer> extends Wish<Answer> {
  readonly send: () => Promise<Answer>
  readonly find: Find<Answer>
  /** Changes the result of an earlier attempt to what is wanted now. */
  readonly correct?: (found: Answer) => Promise<Answer>
  /**
   * Instead of `correct`: the error that tells the user, once, that the earlier attempt was carried out. Without
   * `correct` and `refusal`, the new change is sent in addition to the earlier one.
   */
  readonly refusal?: TextKey
}

/**
 * Asks the service whether a change was carried out; returns null if it was not. Must not mistake an older object, or
 * one from another device, for the result. Throws an `UnansweredException` if the service cannot tell.
 */
type Find<Answer> = (wanted: JsonRecord) => Promise<Found<Answer> | null>

export interface Found<Answer> {
  readonly answer: Answer
}

/**
 * For changes that a service would carry out twice, or refuse, if they were sent again. Each change is stored before it
 * is sent, so that it is still known after the application was closed. If its answer is lost, it is sent again with the
 * same key, or the service is asked whether it was carried out. This happens before the user is told that it failed,
 * and before a similar change is sent.
 */
export class OpenChanges {
  private readonly turns = new Map<string, AsyncMutex>()

  constructor(private readonly store: Pick<OpenChangeStore, 'get' | 'set' | 'names'>) {}

  async makeOnce<Answer>(change: KeyedChange<Answer> | SoughtChange<Answer>): Promise<Answer> {
    const { name, staysOpen } = change
    // Read before `inTurn` waits: a change that is still being sent counts as an earlier attempt, even if it is settled
    // by the time that this one begins.
    const underway = await this.store.get(name)
    return this.inTurn(name, async () => {
      const earlier = (await this.store.get(name)) ?? underway
      const answer = await ('key' in change
        ? this.sendWithKey(change, earlier)
        : this.findOrSend(change, earlier))
      const made = staysOpen?.(answer) ?? null
      const open = made === null ? null : await this.store.get(name).catch(() => null)
      await this.noteOutcome(name, open && { ...open, made })
      return answer
    })
  }

  /**
   * Runs actions with the same name one after the other, so that a change is neither recalled nor followed by another
   * one while it is being sent.
   */
  private inTurn<T>(name: string, action: () => Promise<T>): Promise<T> {
    const place = `${AccountContext.currentId}/${name}`
    const turns = this.turns.get(place) ?? new AsyncMutex()
    this.turns.set(place, turns)
    return turns.synchronized(action)
  }

  private async sendWithKey<Answer>(
    change: KeyedChange<Answer>,
    earlier: OpenChange | null,
  ): Promise<Answer> {
    const wanted = JSON.stringify(change.wanted)
    const [before] = earlier?.wanted ?? []
    const repeatedKey = before === wanted ? earlier?.key : null
    if (before !== undefined && before !== wanted && (await change.wasDone(readWanted(before)))) {
      return this.refuse(change.name, change.refusal)
    }
    const key = repeatedKey ?? change.key
    const { isPersonal } = change
    const open = { ...(repeatedKey ? earlier : null), key, wanted: [wanted], isPersonal }
    const answer = await this.attempt(change.name, open, () => change.send(key), earlier)
    if (!repeatedKey || !change.isOver(answer)) return answer
    return this.sendWithKey({ ...change, key: crypto.randomUUID() }, null)
  }

  private async findOrSend<Answer>(
    { name, isPersonal, find, correct, refusal, ...change }: SoughtChange<Answer>,
    earlier: OpenChange | null,
  ): Promise<Answer> {
    const wanted = JSON.stringify(change.wanted)
    const before = earlier?.wanted ?? []
    const found = await findFirst(before, find).catch((error) => {
      if (error instanceof UnansweredException) return 'untold' as const
      throw before.includes(wanted) && error instanceof NetworkException ? new UnansweredException() : error
    })
    const isThere = found !== null && found !== 'untold'
    if (isThere && found.wanted === wanted) return found.answer
    if (isThere && refusal) return this.refuse(name, refusal)

    const mend = isThere && correct ? () => correct(found.answer) : null
    // Earlier attempts only stay open if they are being corrected, or if the service could not tell what became of
    // them.
    const stillOpen = mend || found === 'untold' ? earlier : null
    const all = { key: null, wanted: [...new Set([wanted, ...(stillOpen?.wanted ?? [])])], isPersonal }
    try {
      return await this.attempt(name, all, mend ?? change.send, stillOpen)
    } catch (error) {
      if (!(error instanceof UnansweredException)) throw error
      const done = await find(change.wanted).catch(() => {
        throw error
      })
      // The service does not have the change, at least not yet. The next attempt looks again.
      if (!done) throw new NetworkException('connection_error')
      return done.answer
    }
  }

  /** Stores the change and sends it. If it had no effect, restores what was open before. */
  private async attempt<Answer>(
    name: string,
    change: OpenChange,
    send: () => Promise<Answer>,
    before: OpenChange | null,
  ): Promise<Answer> {
    await this.store.set(name, change)
    try {
      return await send()
    } catch (error) {
      if (cameToNothing(error)) await this.noteOutcome(name, before)
      throw error
    }
  }

  private async refuse(name: string, refusal: TextKey): Promise<never> {
    await this.noteOutcome(name)
    throw new ValidationException(refusal)
  }

  /**
   * Ignores storage errors, because the answer of the service counts. The next attempt then looks for the change once
   * more.
   */
  private async noteOutcome(name: string, stillOpen: OpenChange | null = null): Promise<void> {
    await this.store.set(name, stillOpen).catch(() => {})
  }

  close(name: string): Promise<void> {
    return this.store.set(name, null)
  }

  /**
   * Closes the change that has created the object with the id `made`. `beginning`: how the names of such changes begin.
   */
  async closeMaker(beginning: string, made: string): Promise<void> {
    for (const name of await this.store.names(beginning)) {
      if ((await this.store.get(name))?.made === made) await this.close(name)
    }
  }

  /**
   * Returns the result of an open change, and leaves it open. Returns null if there is none, or if it was not carried
   * out.
   */
  async look<Answer>(name: string, find: Find<Answer>): Promise<Answer | null> {
    const open = await this.store.get(name)
    const found = await findFirst(open?.wanted ?? [], find)
    return found?.answer ?? null
  }

  /** Like `look`, but waits until the change is no longer being sent, and closes it once the service has answered. */
  async recall<Answer>(name: string, find: Find<Answer>): Promise<Answer | null> {
    return this.inTurn(name, async () => {
      const answer = await this.look(name, find)
      await this.noteOutcome(name)
      return answer
    })
  }
}

/**
 * Whether this attempt had no effect: it was refused, or never left the phone. This says nothing about earlier
 * attempts.
 */
const cameToNothing = (error: unknown): boolean =>
  (error instanceof NetworkException && !(error instanceof UnansweredException)) ||
  [ValidationException, AuthenticationException, ForbiddenException, RateLimitException].some(
    (type) => error instanceof type,
  )

const readWanted = (wanted: string): JsonRecord => parseJson(wanted, record, 'Open change')

async function findFirst<Answer>(wanted: readonly string[], find: Find<Answer>) {
  for (const one of wanted) {
    const found = await find(readWanted(one))
    if (found) return { wanted: one, answer: found.answer }
  }
  return null
}

/** Calls `look` for each item of a paginated list, from the page `first` on, until it returns a result. */
export async function findOnPages<Item, Cursor, Answer>(
  first: Cursor,
  fetch: (cursor: Cursor) => Promise<Page<Item, Cursor>>,
  look: (item: Item) => Answer | null | Promise<Answer | null>,
): Promise<Found<Answer> | null> {
  for (let page = await fetch(first); ; page = await fetch(page.next)) {
    for (const item of page.items) {
      const answer = await look(item)
      if (answer !== null) return { answer }
    }
    if (page.next === null) return null
  }
}

export const found = <T>(answer: T | null | undefined): Found<T> | null => (answer ? { answer } : null)

/** For changes without a result: the service only shows whether they were made. */
export const done = (isDone: unknown): Found<void> | null => (isDone ? { answer: undefined } : null)
