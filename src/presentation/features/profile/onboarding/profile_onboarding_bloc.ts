import type { SaveProfileOnboardingStepUseCase } from '@/application/profile/save_profile_onboarding_step_use_case'
import type { UpsertProfileNameUseCase } from '@/application/profile/upsert_profile_name_use_case'
import type { Failure } from '@/core/errors/failure'
import { type ProfileOnboardingStep, stepAfter, stepBefore } from '@/domain/profile/profile_onboarding'
import { Bloc } from '@/platform/bloc/bloc'
import type { OnboardingRoute } from '../routing/user_profile_route_builder'
import {
  ChangeOnboardingStep,
  type ProfileOnboardingEvent,
  SubmitOnboardingName,
} from './profile_onboarding_event'
import type { ProfileOnboardingState } from './profile_onboarding_state'

/**
 * Leads a new account through its steps. Each step is stored before the next one shows, so that an onboarding
 * that was interrupted goes on where it was.
 */
export class ProfileOnboardingBloc extends Bloc<ProfileOnboardingEvent, ProfileOnboardingState> {
  private lastChange = new ChangeOnboardingStep('next')

  constructor(
    private readonly route: OnboardingRoute,
    private readonly upsertName: Pick<UpsertProfileNameUseCase, 'call'>,
    private readonly saveStep: Pick<SaveProfileOnboardingStepUseCase, 'call'>,
  ) {
    super({ ...route.session, busy: false, errorKey: null })
    this.on(SubmitOnboardingName, ({ text }) => this.submitName(text), { flow: 'droppable' })
    this.on(ChangeOnboardingStep, (change) => this.changeStep(change), { flow: 'droppable' })
  }

  /** Tries once more to get to another step. */
  readonly retry = (): void => this.add(this.lastChange)

  private async changeStep(change: ChangeOnboardingStep): Promise<void> {
    const { step, busy } = this.state
    // Nobody gets past the name without one.
    if (busy || step === 'name' || step === 'completed') return
    const wanted = this.begin('step', this.route.isActive)
    if (!wanted()) return
    this.lastChange = change
    this.patch({ busy: true, errorKey: null })
    await this.moveTo(change.to === 'next' ? stepAfter(step) : stepBefore(step), wanted)
  }

  private async submitName(text: string): Promise<void> {
    const { accountId, isActive } = this.route
    const wanted = this.begin('step', isActive)
    if (!wanted() || this.state.step !== 'name') return
    this.patch({ busy: true, errorKey: null })
    const name = text.trim()
    // Saved already when only the step could not be stored.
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
