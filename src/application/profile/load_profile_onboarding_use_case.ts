import { AccountContext } from '@/core/context/account_context'
import { AuthenticationFailure, StorageFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import {
  isOnboardingStep,
  nextOnboardingStep,
  onboardingStepSettingKey,
  type ProfileOnboardingSession,
} from '@/domain/profile/profile_onboarding'
import type { UserSettingRepository } from '@/domain/settings/user_setting_repository'
import type { GetAndSyncProfileUseCase } from './get_and_sync_profile_use_case'

interface Params {
  /** Whether the account is still the one on screen. */
  isActive: () => boolean
}

/** Returns the next step towards a complete profile; null if the profile is complete. */
export class LoadProfileOnboardingUseCase extends AccountUseCase<ProfileOnboardingSession | null, Params> {
  constructor(
    private readonly getAndSyncProfile: Pick<GetAndSyncProfileUseCase, 'call'>,
    private readonly settings: Pick<UserSettingRepository, 'get' | 'upsert'>,
  ) {
    super()
  }

  protected async execute({ isActive }: Params): Promise<Result<ProfileOnboardingSession | null>> {
    const accountId = AccountContext.currentId
    const profile = await this.getAndSyncProfile.call(accountId, { userId: accountId, isActive })
    if (!profile.ok) return profile
    if (!isActive()) return failed(new AuthenticationFailure())
    const setting = await this.settings.get({ accountId, key: onboardingStepSettingKey })
    if (!setting.ok) return setting
    const stored = setting.value?.value ?? null
    if (stored !== null && !isOnboardingStep(stored)) return failed(new StorageFailure())
    const name = profile.value?.name.trim() ?? ''
    const step = nextOnboardingStep(name, stored)
    if (step === 'completed') return success(null)
    if (!isActive()) return failed(new AuthenticationFailure())
    // Stored before the name is entered: after an interruption, the account must not look as if it always had a name.
    const saved = await this.settings.upsert({ accountId, key: onboardingStepSettingKey, value: step })
    return saved.ok ? success({ step, name }) : saved
  }
}
