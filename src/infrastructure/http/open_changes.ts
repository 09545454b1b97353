import { AccountContext } from '@/core/context/account_context'
import {
  ForbiddenException,
  NetworkException,
  UnansweredException,
  ValidationException,
} from '@/core/exceptions/server_exception'
import { type JsonRecord, list, object, parseJson, record, text } from '@/core/json/json_reader'
import type { Page } from '@/core/json/page'
import type { TextKey } from '@/core/texts/text_table'
import type { UserSettingDao } from '@/infrastructure/settings/user_setting_dao'
import { AsyncMutex } from '@/platform/promises/async_mutex'

export interface Change<Answer> {
  /** What the user is at ("movement/{category}"). One that is still open is looked for before the next one leaves. */
  readonly name: string
  /** What is wanted, in plain data: it is stored, and `find` gets it. */
  readonly wanted: JsonRecord
  /** `key` stays the same until an answer has come, for services that carry out each key only once. */
  readonly send: (key: string) => Promise<Answer>
  /**
   * Looks at the service for what was wanted; null when there is nothing of it. An `UnansweredException` says that the
   * service does not tell. Left out where the key does.
   */
  readonly find?: (wanted: JsonRecord) => Promise<Found<Answer> | null>
  /** Brings what an earlier request has done to what is wanted now. Without it, that is a matter of its own. */
  readonly correct?: (found: Answer) => Promise<Answer>
  /** Until it is closed, also with an answer: who has sent it may end before hearing that, and send it again. */
  readonly staysOpen?: boolean
  /** The text by which that is refused once, where both would be too much: its user looks first. */
  readonly refusal?: TextKey
}

export interface Found<Answer> {
  readonly answer: Answer
}

/** What was sent without an answer, each as JSON, the latest first. */
interface OpenChange {
  readonly key: string
  readonly wanted: readonly string[]
}

type Place = readonly [accountId: string, key: string]

const placeOf = (name: string): Place => [AccountContext.currentId, `open_change/${name}`]

const readOpenChange = object<OpenChange>((field) => ({
  key: field('key', text),
  wanted: field('wanted', list(text)),
}))

/**
 * Changes that a service would carry out twice, or refuse the second time. What is wanted is stored before it leaves, and
 * outlives its page and the application: without an answer it is looked for, before anybody says no, and before anything
 * like it is sent again.
 */
export class OpenChanges {
  private readonly turns = new Map<string, AsyncMutex>()

  constructor(
    private readonly settings: Pick<UserSettingDao, 'findByUserIdAndKey' | 'upsert' | 'deleteByUserIdAndKey'>,
  ) {}

  async settle<Answer>(change: Change<Answer>): Promise<Answer> {
    const place = placeOf(change.name)
    // One that is on its way now is looked for, too.
    const underway = await this.get(...place)
    return this.inTurn(place, async () =>
      this.settleNext(change, place, (await this.get(...place)) ?? underway),
    )
  }

  /** Nobody looks for a change, or sends the next one of its name, while it is on its way. */
  private inTurn<T>(place: Place, action: () => Promise<T>): Promise<T> {
    const turns = this.turns.get(place.join()) ?? new AsyncMutex()
    this.turns.set(place.join(), turns)
    return turns.synchronized(action)
  }

  private async settleNext<Answer>(
    change: Change<Answer>,
    place: Place,
    earlier: OpenChange | null,
  ): Promise<Answer> {
    const { find, correct } = change
    const wanted = JSON.stringify(change.wanted)
    const isRepeated = earlier?.wanted.includes(wanted) ?? false

    const found = await findFirst(earlier?.wanted ?? [], find).catch((error) => {
      if (error instanceof UnansweredException) return null
      throw isRepeated && error instanceof NetworkException ? new UnansweredException() : error
    })
    if (found?.wanted === wanted) {
      if (!change.staysOpen) await this.settled(place)
      return found.answer
    }

    if (found && change.refusal) {
      await this.settled(place)
      throw new ValidationException(change.refusal)
    }

    const key = earlier && isRepeated ? earlier.key : crypto.randomUUID()
    const mend = found && correct ? () => correct(found.answer) : null
    await this.set(...place, { key, wanted: [wanted, ...((mend && earlier?.wanted) ?? [])] })
    let answer: Answer
    try {
      answer = await (mend ? mend() : change.send(key))
    } catch (error) {
      const isRefused = error instanceof ValidationException || error instanceof ForbiddenException
      if (isRefused) await this.settled(place, mend && earlier)
      if (!find || !(error instanceof UnansweredException)) throw error
      const done = await find(change.wanted).catch(() => {
        throw error
      })
      // It is not there, or not yet: the next attempt looks again.
      if (!done) throw new NetworkException('connection_error')
      answer = done.answer
    }
    if (!change.staysOpen) await this.settled(place)
    return answer
  }

  /** What the service has said counts, also where it cannot be noted: then the next attempt looks once more. */
  private async settled(place: Place, stillOpen: OpenChange | null = null): Promise<void> {
    await this.set(...place, stillOpen).catch(() => {})
  }

  close(name: string): Promise<void> {
    return this.set(...placeOf(name), null)
  }

  /** Looks for what is still open of this name, and sends nothing. Null when there is none, or it never arrived. */
  async recall<Answer>(name: string, find: NonNullable<Change<Answer>['find']>): Promise<Answer | null> {
    const place = placeOf(name)
    return this.inTurn(place, async () => {
      const open = await this.get(...place)
      if (!open) return null
      const found = await findFirst(open.wanted, find)
      await this.settled(place)
      return found?.answer ?? null
    })
  }

  private async get(accountId: string, key: string): Promise<OpenChange | null> {
    const row = await this.settings.findByUserIdAndKey(accountId, key)
    return row && parseJson(row.value, readOpenChange, 'Open change')
  }

  private async set(accountId: string, key: string, change: OpenChange | null): Promise<void> {
    if (!change) await this.settings.deleteByUserIdAndKey(accountId, key)
    else {
      await this.settings.upsert({
        user_account_id: accountId,
        setting_key: key,
        value: JSON.stringify(change),
      })
    }
  }
}

async function findFirst<Answer>(wanted: readonly string[], find: Change<Answer>['find']) {
  for (const one of find ? wanted : []) {
    const found = await find?.(parseJson(one, record, 'Open change'))
    if (found) return { wanted: one, answer: found.answer }
  }
  return null
}

/** Looks through a list that comes in pages, from `first` on. */
export async function findOnPages<Item, Cursor>(
  first: Cursor,
  fetch: (cursor: Cursor) => Promise<Page<Item, Cursor>>,
  isWanted: (item: Item) => boolean | Promise<boolean>,
): Promise<Found<Item> | null> {
  for (let page = await fetch(first); ; page = await fetch(page.next)) {
    for (const item of page.items) if (await isWanted(item)) return { answer: item }
    if (page.next === null) return null
  }
}

export const found = <T>(answer: T | null | undefined): Found<T> | null => (answer ? { answer } : null)

/** For changes that have no other answer than that they were made. */
export const done = (isDone: unknown): Found<void> | null => (isDone ? { answer: undefined } : null)
