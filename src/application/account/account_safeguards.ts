import { filter, map, type Observable } from 'rxjs'
import { mapResult, type Result } from '@/core/errors/result'
import type { UserSettingRepository } from '@/domain/settings/user_setting_repository'

const keyBackup = 'security.e2ee.has_backup'
const twoFactorAuth = 'security.two_factor_auth.enabled'

/**
 * Stores on this device whether an account has a key backup and uses two-step verification. These are copies for the
 * screens: the services may know better.
 */
export class AccountSafeguards {
  /** Emits the id of an account after one of its two values was stored. */
  readonly changes: Observable<string>

  constructor(private readonly settings: Pick<UserSettingRepository, 'get' | 'upsert' | 'saved'>) {
    this.changes = settings.saved.pipe(
      filter(({ key }) => key === keyBackup || key === twoFactorAuth),
      map(({ accountId }) => accountId),
    )
  }

  /** Null when this device does not know. */
  hasKeyBackup(accountId: string): Promise<Result<boolean | null>> {
    return this.recall(accountId, keyBackup)
  }

  rememberKeyBackup(accountId: string, exists: boolean): Promise<Result<void>> {
    return this.settings.upsert({ accountId, key: keyBackup, value: String(exists) })
  }

  async is2FAEnabled(accountId: string): Promise<Result<boolean>> {
    return mapResult(await this.recall(accountId, twoFactorAuth), (is) => is === true)
  }

  remember2FA(accountId: string, isEnabled: boolean): Promise<Result<void>> {
    return this.settings.upsert({ accountId, key: twoFactorAuth, value: String(isEnabled) })
  }

  private async recall(accountId: string, key: string): Promise<Result<boolean | null>> {
    return mapResult(await this.settings.get({ accountId, key }), (setting) => {
      const value = setting?.value.trim().toLowerCase()
      return value === 'true' || (value === 'false' ? false : null)
    })
  }
}
