import { AccountContext } from '@/core/context/account_context'
import type { Result } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import { onboardingStepSettingKey, type ProfileOnboardingStep } from '@/domain/profile/profile_onboarding'
import type { UserSettingRepository } from '@/domain/settings/user_setting_repository'

export class SaveProfileOnboardingStepUseCase extends AccountUseCase<void, ProfileOnboardingStep> {
  constructor(private readonly settings: UserSettingRepository) {
    super()
  }

  protected execute(step: ProfileOnboardingStep): Promise<Result<void>> {
    return this.settings.upsert({
      accountId: AccountContext.currentId,
      key: onboardingStepSettingKey,
      value: step,
    })
  }
}
