import { AccountContext } from '@/core/context/account_context'
import {
  AuthenticationException,
  ForbiddenException,
  NetworkException,
  RateLimitException,
  UnansweredException,
  ValidationException,
} from '@/core/exceptions/server_exception'
import { type JsonRecord, list, object, orNull, parseJson, record, text } from '@/core/json/json_reader'
import type { Page } from '@/core/json/page'
import type { TextKey } from '@/core/texts/text_table'
import type { UserSettingDao } from '@/infrastructure/settings/user_setting_dao'
import { AsyncMutex } from '@/platform/promises/async_mutex'
import { onceDone } from '@/platform/promises/once_done'
import type { SecureStorage } from '@/platform/secure_storage/secure_storage'

interface Wish {
  /** What the user is at ("movement/{category}"). One that is still open is settled before the next one leaves. */
  readonly name: string
  /** All that is wanted, in plain data: by that it is known again, also after a restart. */
  readonly wanted: JsonRecord
  /** Until it is closed, also with an answer: who has sent it may end before hearing that, and send it again. */
  readonly staysOpen?: boolean
}

/** For services that carry out each key only once, and answer the same to it again. */
export interface KeyedChange<Answer> extends Wish {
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
export interface SoughtChange<Answer> extends Wish {
  readonly send: () => Promise<Answer>
  /**
   * Looks at the service for what was wanted; null when there is nothing of it. What was there before, or was made on
   * another device, must not be taken for it. An `UnansweredException` says that the service does not tell.
   */
  readonly find: (wanted: JsonRecord) => Promise<Found<Answer> | null>
  /** Brings what an earlier request has done to what is wanted now. Without it, that is a matter of its own. */
  readonly correct?: (found: Answer) => Promise<Answer>
}

export interface Found<Answer> {
  readonly answer: Answer
}

/** What was sent without an answer, each as JSON, the latest first. */
interface OpenChange {
  readonly key: string | null
  readonly wanted: readonly string[]
}

const readOpenChange = object<OpenChange>((field) => ({
  key: field('key', text, null),
  wanted: field('wanted', list(text)),
}))

const prefix = 'open_change/'
const prefixOf = (accountId: string) => `${prefix}${accountId}/`
const placeOf = (name: string) => prefixOf(AccountContext.currentId) + name

/** How names begin whose changes hold what users tell about themselves. */
const personalNames = ['personal-details', 'phone-number', 'bank-account', 'measurement/', 'one-rep-max/']

/**
 * Changes that a service would carry out twice, or refuse the second time. What is wanted is stored before it leaves, and
 * outlives its page and the application: without an answer it goes again with its key, or is looked for, before anybody
 * says no, and before anything like it is sent again.
 */
export class OpenChanges {
  private readonly turns = new Map<string, AsyncMutex>()

  constructor(
    private readonly storage: Pick<SecureStorage, 'readIntact' | 'writeAll' | 'keys' | 'delete'>,
    private readonly settings: Pick<UserSettingDao, 'findByKeyPrefix' | 'deleteByUserIdAndKey'>,
  ) {}

  async settle<Answer>(change: KeyedChange<Answer> | SoughtChange<Answer>): Promise<Answer> {
    const place = placeOf(change.name)
    // One that is on its way now counts, too.
    const underway = await this.get(place)
    return this.inTurn(place, async () => {
      const earlier = (await this.get(place)) ?? underway
      const answer = await ('key' in change
        ? this.sendWithKey(change, place, earlier)
        : this.findOrSend(change, place, earlier))
      if (!change.staysOpen) await this.settled(place)
      return answer
    })
  }

  /** Nobody looks for a change, or sends the next one of its name, while it is on its way. */
  private inTurn<T>(place: string, action: () => Promise<T>): Promise<T> {
    const turns = this.turns.get(place) ?? new AsyncMutex()
    this.turns.set(place, turns)
    return turns.synchronized(action)
  }

  private async sendWithKey<Answer>(
    change: KeyedChange<Answer>,
    place: string,
    earlier: OpenChange | null,
  ): Promise<Answer> {
    const wanted = JSON.stringify(change.wanted)
    const [before] = earlier?.wanted ?? []
    const repeatedKey = before === wanted ? earlier?.key : null
    if (before !== undefined && before !== wanted && (await change.wasDone(readWanted(before)))) {
      await this.settled(place)
      throw new ValidationException(change.refusal)
    }
    const key = repeatedKey ?? change.key
    const answer = await this.attempt(() => change.send(key), place, { key, wanted: [wanted] }, { earlier })
    if (!repeatedKey || !change.isOver(answer)) return answer
    return this.sendWithKey({ ...change, key: crypto.randomUUID() }, place, null)
  }

  private async findOrSend<Answer>(
    { find, correct, ...change }: SoughtChange<Answer>,
    place: string,
    earlier: OpenChange | null,
  ): Promise<Answer> {
    const wanted = JSON.stringify(change.wanted)
    const isRepeated = earlier?.wanted.includes(wanted) ?? false
    const found = await findFirst(earlier?.wanted ?? [], find).catch((error) => {
      if (error instanceof UnansweredException) return 'untold' as const
      throw isRepeated && error instanceof NetworkException ? new UnansweredException() : error
    })
    const isThere = found !== null && found !== 'untold'
    if (isThere && found.wanted === wanted) return found.answer

    const mend = isThere && correct ? () => correct(found.answer) : null
    const stillOpen = mend || found === 'untold' ? earlier : null
    const all = { key: null, wanted: [...new Set([wanted, ...(stillOpen?.wanted ?? [])])] }
    try {
      return await this.attempt(mend ?? change.send, place, all, { earlier, stillOpen })
    } catch (error) {
      if (isRepeated && found === 'untold' && error instanceof NetworkException)
        throw new UnansweredException()
      if (!(error instanceof UnansweredException)) throw error
      const done = await find(change.wanted).catch(() => {
        throw error
      })
      // It is not there, or not yet: the next attempt looks again.
      if (!done) throw new NetworkException('connection_error')
      return done.answer
    }
  }

  /** `earlier` was open before, and `stillOpen` is what stays of it when the service says no. */
  private async attempt<Answer>(
    send: () => Promise<Answer>,
    place: string,
    change: OpenChange,
    { earlier, stillOpen = null }: { earlier: OpenChange | null; stillOpen?: OpenChange | null },
  ): Promise<Answer> {
    await this.set(place, change)
    try {
      return await send()
    } catch (error) {
      if (wasNeverHeard(error)) await this.settled(place, earlier)
      else if (error instanceof ValidationException || error instanceof ForbiddenException)
        await this.settled(place, stillOpen)
      throw error
    }
  }

  /** What the service has said counts, also where it cannot be noted: then the next attempt looks once more. */
  private async settled(place: string, stillOpen: OpenChange | null = null): Promise<void> {
    await this.set(place, stillOpen).catch(() => {})
  }

  close(name: string): Promise<void> {
    return this.set(placeOf(name), null)
  }

  /** Looks for what is still open of this name, and sends nothing. Null when there is none, or it never arrived. */
  async recall<Answer>(name: string, find: SoughtChange<Answer>['find']): Promise<Answer | null> {
    const place = placeOf(name)
    return this.inTurn(place, async () => {
      const open = await this.get(place)
      if (!open) return null
      const found = await findFirst(open.wanted, find)
      await this.settled(place)
      return found?.answer ?? null
    })
  }

  /** The user has signed the account out. Keys of orders stay: without them, the next attempt would order twice. */
  async forgetPersonal(accountId: string): Promise<void> {
    const own = personalNames.map((name) => prefixOf(accountId) + name)
    const keys = await this.storage.keys(prefixOf(accountId))
    await this.storage.delete(...keys.filter((key) => own.some((beginning) => key.startsWith(beginning))))
  }

  /** Seals what earlier versions have left in the open. */
  readonly sealEarlier = onceDone(async () => {
    const rows = await this.settings.findByKeyPrefix(prefix)
    if (rows.length === 0) return
    const entries = rows.map(({ user_account_id, setting_key, value }) => [
      prefixOf(user_account_id) + setting_key.slice(prefix.length),
      value,
    ])
    await this.storage.writeAll(Object.fromEntries(entries))
    for (const row of rows) await this.settings.deleteByUserIdAndKey(row.user_account_id, row.setting_key)
  })

  private async get(place: string): Promise<OpenChange | null> {
    await this.sealEarlier()
    const stored = (await this.storage.readIntact([place]))[place]
    return stored ? parseJson(stored, orNull(readOpenChange)) : null
  }

  private set(place: string, change: OpenChange | null): Promise<void> {
    return this.storage.writeAll({ [place]: change && JSON.stringify(change) })
  }
}

/** It has not left the phone, or was turned away at the door: the service knows nothing of it. */
const wasNeverHeard = (error: unknown): boolean =>
  (error instanceof NetworkException && !(error instanceof UnansweredException)) ||
  error instanceof AuthenticationException ||
  error instanceof RateLimitException

const readWanted = (wanted: string): JsonRecord => parseJson(wanted, record, 'Open change')

async function findFirst<Answer>(wanted: readonly string[], find: SoughtChange<Answer>['find']) {
  for (const one of wanted) {
    const found = await find(readWanted(one))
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
