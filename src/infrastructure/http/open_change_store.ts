import { AccountContext } from '@/core/context/account_context'
import { list, object, orNull, parseJson, text } from '@/core/json/json_reader'
import type { UserSettingDao } from '@/infrastructure/settings/user_setting_dao'
import { onceDone } from '@/platform/promises/once_done'
import type { SecureStorage } from '@/platform/secure_storage/secure_storage'

/** What was sent without an answer. */
export interface OpenChange {
  /** Null where the service keeps none. */
  readonly key: string | null
  /** Each as JSON, the latest first. */
  readonly wanted: readonly string[]
}

const readOpenChange = object<OpenChange>((field) => ({
  key: field('key', text, null),
  wanted: field('wanted', list(text)),
}))

const prefix = 'open_change/'
const placeOf = (accountId: string, name = '') => `${prefix}${accountId}/${name}`

/** How names begin whose changes hold what users tell about themselves. */
const personalNames = ['personal-details', 'phone-number', 'bank-account', 'measurement/', 'one-rep-max/']

/** Changes that got no answer, by the names that they have for their account. */
export class OpenChangeStore {
  constructor(
    private readonly storage: Pick<SecureStorage, 'readIntact' | 'writeAll' | 'keys' | 'delete'>,
    private readonly settings: Pick<UserSettingDao, 'findByKeyPrefix' | 'deleteByUserIdAndKey'>,
  ) {}

  async get(name: string): Promise<OpenChange | null> {
    const place = placeOf(AccountContext.currentId, name)
    await this.sealEarlier()
    const stored = (await this.storage.readIntact([place]))[place]
    return stored ? parseJson(stored, orNull(readOpenChange)) : null
  }

  set(name: string, change: OpenChange | null): Promise<void> {
    const place = placeOf(AccountContext.currentId, name)
    return this.storage.writeAll({ [place]: change && JSON.stringify(change) })
  }

  /** The user has signed the account out. Keys of orders stay: without them, the next attempt would order twice. */
  async forgetPersonal(accountId: string): Promise<void> {
    const personal = personalNames.map((name) => placeOf(accountId, name))
    const keys = await this.storage.keys(placeOf(accountId))
    await this.storage.delete(...keys.filter((key) => personal.some((begin) => key.startsWith(begin))))
  }

  /** What earlier versions have left in the open. */
  readonly sealEarlier = onceDone(async () => {
    const rows = await this.settings.findByKeyPrefix(prefix)
    if (rows.length === 0) return
    const entries = rows.map(({ user_account_id, setting_key, value }) => [
      placeOf(user_account_id, setting_key.slice(prefix.length)),
      value,
    ])
    await this.storage.writeAll(Object.fromEntries(entries))
    for (const row of rows) await this.settings.deleteByUserIdAndKey(row.user_account_id, row.setting_key)
  })
}
