import type { AuthStateManager } from '@/application/account/auth_state_manager'
import { AccountContext } from '@/core/context/account_context'
import { boolean, list, object, orNull, parseJson, text } from '@/core/json/json_reader'
import { AsyncMutex } from '@/platform/promises/async_mutex'
import type { SecureStorage } from '@/platform/secure_storage/secure_storage'

/**
 * A change that is being sent to a service, or that was sent and is not settled yet, usually because its answer was
 * lost.
 */
export interface OpenChange {
  /** The idempotency key; null if the service does not support keys. */
  readonly key: string | null
  /**
   * What the user wanted, as JSON. There are several entries if later attempts wanted something else; the latest is the
   * first.
   */
  readonly wanted: readonly string[]
  readonly isPersonal: boolean
  /** The id of the created object, if the change was answered but stays open. */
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

/** Stores the open changes of each account by their names. */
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

  /**
   * Stores a change, or deletes it if `change` is null. Stores no personal data for an account that was signed out
   * meanwhile.
   */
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

  /**
   * To be called when the user signs the account out. Keys of orders stay, because without them the next attempt would
   * order twice.
   */
  forgetPersonal(accountId: string): Promise<void> {
    return this.writes.synchronized(async () => {
      const stored = await this.storage.readIntact(await this.storage.keys(placeOf(accountId)))
      const personal = Object.keys(stored).filter((place) => parseOpenChange(stored[place])?.isPersonal)
      await this.storage.delete(...personal)
    })
  }
}
