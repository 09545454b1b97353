import { type Failure, UnansweredFailure } from '@/core/errors/failure'
import type {
  SportsPrivacyItem,
  SportsProfileActionsRepository,
  SportsProfileKey,
} from '@/domain/sports_profile/sports_profile_actions'
import { Cubit } from '@/platform/state_holders/cubit'

interface SportsPrivacyState {
  /** The user's choice. Null until the stored one has loaded: nothing can be changed before. */
  readonly restricted: ReadonlySet<SportsPrivacyItem> | null
  /**
   * What the service had stored when it was asked. Null while that is unknown, also after a save that got no answer.
   */
  readonly stored: ReadonlySet<SportsPrivacyItem> | null
  /** Why the last attempt to load or save has failed. */
  readonly failure: Failure | null
  readonly isSaving: boolean
}

/** The parts of the user's own sports profile that only collaborators can see. */
export class SportsPrivacyCubit extends Cubit<SportsPrivacyState> {
  constructor(
    private readonly key: SportsProfileKey,
    private readonly actions: Pick<SportsProfileActionsRepository, 'getPrivacy' | 'savePrivacy'>,
  ) {
    super({ restricted: null, stored: null, failure: null, isSaving: false })
  }

  readonly load = async (): Promise<void> => {
    const wanted = this.begin('privacy')
    this.patch({ failure: null })
    const answer = await this.actions.getPrivacy(this.key)
    if (!wanted()) return
    this.patch(answer.ok ? { restricted: answer.value, stored: answer.value } : { failure: answer.failure })
  }

  readonly toggle = (item: SportsPrivacyItem): void => {
    const restricted = new Set(this.state.restricted)
    if (!restricted.delete(item)) restricted.add(item)
    this.patch({ restricted })
  }

  /** Returns whether the choice was saved. */
  readonly save = async (): Promise<boolean> => {
    const { restricted, isSaving } = this.state
    if (!restricted || isSaving) return false
    const wanted = this.begin('privacy')
    this.patch({ isSaving: true, failure: null })
    const saved = await this.actions.savePrivacy(this.key, restricted)
    if (!wanted()) return false
    const failure = saved.ok ? null : saved.failure
    this.patch({ isSaving: false, failure, ...(failure instanceof UnansweredFailure && { stored: null }) })
    return saved.ok
  }
}
