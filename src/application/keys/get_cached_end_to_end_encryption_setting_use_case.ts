import { AccountContext } from '@/core/context/account_context'
import { mapResult, type Result } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import { hasKeyBackupSettingKey } from '@/domain/settings/user_setting_keys'
import type { UserSettingRepository } from '@/domain/settings/user_setting_repository'

/** What this device remembers of the key backup; null when it does not know. */
export class GetCachedEndToEndEncryptionSettingUseCase extends AccountUseCase<boolean | null> {
  constructor(private readonly settings: UserSettingRepository) {
    super()
  }

  protected async execute(): Promise<Result<boolean | null>> {
    const key = { accountId: AccountContext.currentId, key: hasKeyBackupSettingKey }
    return mapResult(await this.settings.get(key), (setting) => {
      const value = setting?.value.trim().toLowerCase()
      return value === 'true' || (value === 'false' ? false : null)
    })
  }
}
