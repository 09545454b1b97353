import type { SaveProfileOnboardingStepUseCase } from '@/application/profile/save_profile_onboarding_step_use_case'
import type { UpsertProfileNameUseCase } from '@/application/profile/upsert_profile_name_use_case'
import type { Failure } from '@/core/errors/failure'
import { type ProfileOnboardingStep, stepAfter, stepBefore } from '@/domain/profile/profile_onboarding'
import { Cubit } from '@/platform/state_holders/cubit'
import type { ProfileOnboardingRoute } from '../routing/user_profile_route_builder'
import type { ProfileOnboardingState } from './profile_onboarding_state'

export type OnboardingDirection = 'next' | 'back'

/**
 * Leads a new account through the steps of its onboarding. Each step is saved before it is shown, so that an
 * interrupted onboarding continues there.
 */
export class ProfileOnboardingCubit extends Cubit<ProfileOnboardingState> {
  private lastChange: OnboardingDirection = 'next'

  constructor(
    private readonly route: ProfileOnboardingRoute,
    private readonly upsertName: Pick<UpsertProfileNameUseCase, 'call'>,
    private readonly saveStep: Pick<SaveProfileOnboardingStepUseCase, 'call'>,
  ) {
    super({ ...route.session, busy: false, errorKey: null })
  }

  /** Tries the last change of the step again, after it has failed. */
  readonly retry = (): Promise<void> => this.goTo(this.lastChange)

  readonly goTo = async (direction: OnboardingDirection): Promise<void> => {
    const { step, busy } = this.state
    // The name is required, so only `submitName` leaves its step.
    if (busy || step === 'name' || step === 'completed') return
    const wanted = this.begin('step', this.route.isActive)
    if (!wanted()) return
    this.lastChange = direction
    this.patch({ busy: true, errorKey: null })
    await this.moveTo(direction === 'next' ? stepAfter(step) : stepBefore(step), wanted)
  }

  readonly submitName = async (text: string): Promise<void> => {
    const { accountId, isActive } = this.route
    if (this.state.busy || this.state.step !== 'name') return
    const wanted = this.begin('step', isActive)
    if (!wanted()) return
    this.patch({ busy: true, errorKey: null })
    const name = text.trim()
    // The name may be saved already, for example if only the step could not be saved.
    if (name === '' || name !== this.state.name) {
      const saved = await this.upsertName.call(accountId, { name, isActive: wanted })
      if (!wanted()) return
      if (!saved.ok) return this.fail(saved.failure)
      this.patch({ name })
    }
    await this.moveTo(stepAfter('name'), wanted)
  }

  private async moveTo(step: ProfileOnboardingStep, wanted: () => boolean): Promise<void> {
    const saved = await this.saveStep.call(this.route.accountId, step)
    if (!wanted()) return
    if (saved.ok) this.patch({ step, busy: false })
    else this.fail(saved.failure)
  }

  private fail({ messageKey }: Failure): void {
    this.patch({ busy: false, errorKey: messageKey })
  }
}
