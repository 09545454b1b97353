import { AccountContext } from '@/core/context/account_context'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import { hasKeyBackupSettingKey } from '@/domain/settings/user_setting_keys'
import type { UserSettingRepository } from '@/domain/settings/user_setting_repository'

export interface SaveEndToEndEncryptionSettingUseCaseParams {
  readonly hasBackup: boolean
}

/** Remembers on this device whether the service has a backup of the account's key. */
export class SaveEndToEndEncryptionSettingUseCase extends AccountUseCase<
  void,
  SaveEndToEndEncryptionSettingUseCaseParams
> {
  constructor(private readonly settings: UserSettingRepository) {
    super()
  }

  protected execute({ hasBackup }: SaveEndToEndEncryptionSettingUseCaseParams) {
    return this.settings.upsert({
      accountId: AccountContext.currentId,
      key: hasKeyBackupSettingKey,
      value: String(hasBackup),
    })
  }
}
