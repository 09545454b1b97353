import type { AuthStateManager } from '@/application/account/auth_state_manager'
import { AccountContext } from '@/core/context/account_context'
import { boolean, list, object, orNull, parseJson, text } from '@/core/json/json_reader'
import { AsyncMutex } from '@/platform/promises/async_mutex'
import type { SecureStorage } from '@/platform/secure_storage/secure_storage'

/** What was sent without an answer. */
export interface OpenChange {
  /** Null where the service keeps none. */
  readonly key: string | null
  /** Each as JSON, the latest first. */
  readonly wanted: readonly string[]
  readonly isPersonal: boolean
  /** The id of what came of it, where it was answered and stays open. */
  readonly made?: string | null
}

const readOpenChange = object<OpenChange>((field) => ({
  key: field('key', text, null),
  wanted: field('wanted', list(text)),
  isPersonal: field('isPersonal', boolean),
  made: field('made', text, null),
}))
const parseOpenChange = (stored: string | null | undefined) =>
  stored ? parseJson(stored, orNull(readOpenChange)) : null

const placeOf = (accountId: string, name = '') => `open_change/${accountId}/${name}`

/** Changes that got no answer, by the names that they have for their account. */
export class OpenChangeStore {
  private readonly writes = new AsyncMutex()

  constructor(
    private readonly storage: Pick<SecureStorage, 'readIntact' | 'writeAll' | 'keys' | 'delete'>,
    private readonly accounts: Pick<AuthStateManager, 'captureSession'>,
  ) {}

  async get(name: string): Promise<OpenChange | null> {
    const place = placeOf(AccountContext.currentId, name)
    return parseOpenChange((await this.storage.readIntact([place]))[place])
  }

  /** What is on its way for an account that has left writes nothing personal any more. */
  set(name: string, change: OpenChange | null): Promise<void> {
    const accountId = AccountContext.currentId
    return this.writes.synchronized(async () => {
      if (change?.isPersonal && !this.accounts.captureSession(accountId)) return
      await this.storage.writeAll({ [placeOf(accountId, name)]: change && JSON.stringify(change) })
    })
  }

  async names(beginning: string): Promise<string[]> {
    const accountId = AccountContext.currentId
    const places = await this.storage.keys(placeOf(accountId, beginning))
    return places.map((place) => place.slice(placeOf(accountId).length))
  }

  /** The user has signed the account out. Keys of orders stay: without them, the next attempt would order twice. */
  forgetPersonal(accountId: string): Promise<void> {
    return this.writes.synchronized(async () => {
      const stored = await this.storage.readIntact(await this.storage.keys(placeOf(accountId)))
      const personal = Object.keys(stored).filter((place) => parseOpenChange(stored[place])?.isPersonal)
      await this.storage.delete(...personal)
    })
  }
}
