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
  /** What the user is at ("movement/{category}"). One that is still open is settled before the next one leaves. */
  readonly name: string
  /** All that is wanted, in plain data: by that it is known again, also after a restart. */
  readonly wanted: JsonRecord
  /** It holds details of a person, typed or measured: with the user's own sign-out it goes from the device. */
  readonly isPersonal: boolean
  /**
   * Until it is closed, also with an answer: who has sent it may end before hearing that, and send it again. Tells the id
   * of what was made.
   */
  readonly staysOpen?: (answer: Answer) => string
}

/** For services that carry out each key only once, and answer the same to it again. */
export interface KeyedChange<Answer> extends Wish<Answer> {
  /** Of a new wish. Who repeats one sends the key that it had. */
  readonly key: string
  readonly send: (key: string) => Promise<Answer>
  /** Whether what a repeated key answers with has ended since: then the same is a new wish. */
  readonly isOver: (answer: Answer) => boolean
  /** Looks whether another wish of this name was fulfilled, whose answer was lost. */
  readonly wasDone: (wanted: JsonRecord) => Promise<boolean>
  /** Says so, once, to who would otherwise have both. */
  readonly refusal: TextKey
}

/** For all other services. */
export interface SoughtChange<Answer> extends Wish<Answer> {
  readonly send: () => Promise<Answer>
  readonly find: Find<Answer>
  /** Brings what an earlier request has done to what is wanted now. */
  readonly correct?: (found: Answer) => Promise<Answer>
  /** Or says, once, that it was done. Without either, that is a matter of its own. */
  readonly refusal?: TextKey
}

/**
 * Looks at the service for what was wanted; null when there is nothing of it. What was there before, or was made on
 * another device, must not be taken for it. An `UnansweredException` says that the service does not tell.
 */
type Find<Answer> = (wanted: JsonRecord) => Promise<Found<Answer> | null>

export interface Found<Answer> {
  readonly answer: Answer
}

/**
 * Changes that a service would carry out twice, or refuse the second time. What is wanted is stored before it leaves, and
 * outlives its page and the application: without an answer it goes again with its key, or is looked for, before anybody
 * says no, and before anything like it is sent again.
 */
export class OpenChanges {
  private readonly turns = new Map<string, AsyncMutex>()

  constructor(private readonly store: Pick<OpenChangeStore, 'get' | 'set' | 'names'>) {}

  async makeOnce<Answer>(change: KeyedChange<Answer> | SoughtChange<Answer>): Promise<Answer> {
    const { name, staysOpen } = change
    // One that is on its way now counts, too.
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

  /** Nobody looks for a change, or sends the next one of its name, while it is on its way. */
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
    // What is not there now is not waited for any more.
    const stillOpen = mend || found === 'untold' ? earlier : null
    const all = { key: null, wanted: [...new Set([wanted, ...(stillOpen?.wanted ?? [])])], isPersonal }
    try {
      return await this.attempt(name, all, mend ?? change.send, stillOpen)
    } catch (error) {
      if (!(error instanceof UnansweredException)) throw error
      const done = await find(change.wanted).catch(() => {
        throw error
      })
      // It is not there, or not yet: the next attempt looks again.
      if (!done) throw new NetworkException('connection_error')
      return done.answer
    }
  }

  /** What was open before stays so when nothing has come of this one. */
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

  /** What the service has said counts, also where it cannot be noted: then the next attempt looks once more. */
  private async noteOutcome(name: string, stillOpen: OpenChange | null = null): Promise<void> {
    await this.store.set(name, stillOpen).catch(() => {})
  }

  close(name: string): Promise<void> {
    return this.store.set(name, null)
  }

  /** Closes the one that has made this, whose name begins so. */
  async closeMaker(beginning: string, made: string): Promise<void> {
    for (const name of await this.store.names(beginning)) {
      if ((await this.store.get(name))?.made === made) await this.close(name)
    }
  }

  /** What has become of a change that is still open, and stays so. Null when there is none, or it never arrived. */
  async look<Answer>(name: string, find: Find<Answer>): Promise<Answer | null> {
    const open = await this.store.get(name)
    const found = await findFirst(open?.wanted ?? [], find)
    return found?.answer ?? null
  }

  /** The same, once it is not on its way any more, and for the last time. */
  async recall<Answer>(name: string, find: Find<Answer>): Promise<Answer | null> {
    return this.inTurn(name, async () => {
      const answer = await this.look(name, find)
      await this.noteOutcome(name)
      return answer
    })
  }
}

/** It was refused, turned away at the door, or has not left the phone. That says nothing of earlier attempts. */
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

/** Looks at each item of a list that comes in pages, from `first` on, until one answers. */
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

/** For changes that have no other answer than that they were made. */
export const done = (isDone: unknown): Found<void> | null => (isDone ? { answer: undefined } : null)
