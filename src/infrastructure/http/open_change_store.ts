import type { AuthStateManager } from '@/application/account/auth_state_manager'
import { AccountContext } from '@/core/context/account_context'
import { list, object, orNull, parseJson, text } from '@/core/json/json_reader'
import { AsyncMutex } from '@/platform/promises/async_mutex'
import type { SecureStorage } from '@/platform/secure_storage/secure_storage'

/** What was sent without an answer. */
export interface OpenChange {
  /** Null where the service keeps none. */
  readonly key: string | null
  /** Each as JSON, the latest first. */
  readonly wanted: readonly string[]
  /** The id of what came of it, where it was answered and stays open. */
  readonly made?: string | null
}

const readOpenChange = object<OpenChange>((field) => ({
  key: field('key', text, null),
  wanted: field('wanted', list(text)),
  made: field('made', text, null),
}))

const placeOf = (accountId: string, name = '') => `open_change/${accountId}/${name}`

/** How names begin whose changes hold what users tell about themselves. */
const personalNames = ['personal-details', 'phone-number', 'bank-account', 'measurement/', 'one-rep-max/']
const isPersonal = (name: string) => personalNames.some((beginning) => name.startsWith(beginning))

/** Changes that got no answer, by the names that they have for their account. */
export class OpenChangeStore {
  private readonly writes = new AsyncMutex()

  constructor(
    private readonly storage: Pick<SecureStorage, 'readIntact' | 'writeAll' | 'keys' | 'delete'>,
    private readonly accounts: Pick<AuthStateManager, 'captureSession'>,
  ) {}

  async get(name: string): Promise<OpenChange | null> {
    const place = placeOf(AccountContext.currentId, name)
    const stored = (await this.storage.readIntact([place]))[place]
    return stored ? parseJson(stored, orNull(readOpenChange)) : null
  }

  /** What is on its way for an account that has left writes nothing personal any more. */
  set(name: string, change: OpenChange | null): Promise<void> {
    const accountId = AccountContext.currentId
    return this.writes.synchronized(async () => {
      if (change && isPersonal(name) && !this.accounts.captureSession(accountId)) return
      await this.storage.writeAll({ [placeOf(accountId, name)]: change && JSON.stringify(change) })
    })
  }

  async names(beginning: string, accountId = AccountContext.currentId): Promise<string[]> {
    const places = await this.storage.keys(placeOf(accountId, beginning))
    return places.map((place) => place.slice(placeOf(accountId).length))
  }

  /** The user has signed the account out. Keys of orders stay: without them, the next attempt would order twice. */
  forgetPersonal(accountId: string): Promise<void> {
    return this.writes.synchronized(async () => {
      const personal = (await this.names('', accountId)).filter(isPersonal)
      await this.storage.delete(...personal.map((name) => placeOf(accountId, name)))
    })
  }
}
