import { UseCase } from '@/core/use_cases/use_case'
import { twoFactorAuthEnabledSettingKey } from '@/domain/settings/user_setting_keys'
import type { UserSettingRepository } from '@/domain/settings/user_setting_repository'

export interface SaveTwoFactorAuthSettingParams {
  userId: string
  enabled: boolean
}

/** Remembers on this device whether the account asks for a two-step password. */
export class SaveTwoFactorAuthSettingUseCase extends UseCase<void, SaveTwoFactorAuthSettingParams> {
  constructor(private readonly settings: Pick<UserSettingRepository, 'upsert'>) {
    super()
  }

  call({ userId, enabled }: SaveTwoFactorAuthSettingParams) {
    return this.settings.upsert({
      accountId: userId,
      key: twoFactorAuthEnabledSettingKey,
      value: String(enabled),
    })
  }
}
