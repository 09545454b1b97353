import { mapResult } from '@/core/errors/result'
import { UseCase } from '@/core/use_cases/use_case'
import { twoFactorAuthEnabledSettingKey } from '@/domain/settings/user_setting_keys'
import type { UserSettingRepository } from '@/domain/settings/user_setting_repository'

/** Whether this device knows that the account, given by its id, asks for a two-step password. */
export class GetTwoFactorAuthSettingUseCase extends UseCase<boolean, string> {
  constructor(private readonly settings: Pick<UserSettingRepository, 'get'>) {
    super()
  }

  async call(userId: string) {
    const setting = await this.settings.get({ accountId: userId, key: twoFactorAuthEnabledSettingKey })
    return mapResult(setting, (found) => found?.value.toLowerCase() === 'true')
  }
}
