import { type Failure, UnansweredFailure } from '@/core/errors/failure'
import type {
  SportsPrivacyItem,
  SportsProfileActionsRepository,
  SportsProfileKey,
} from '@/domain/sports_profile/sports_profile_actions'
import { Cubit } from '@/platform/state_holders/cubit'

interface SportsPrivacyState {
  /** Null until they are known: nothing can be changed before. */
  readonly restricted: ReadonlySet<SportsPrivacyItem> | null
  /** As the service has them. Null while nobody knows, also when a saving had no answer. */
  readonly stored: ReadonlySet<SportsPrivacyItem> | null
  /** Of the last reading or saving. */
  readonly failure: Failure | null
  readonly isSaving: boolean
}

/** Which parts of an own sports profile only collaborators see. */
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

  /** Answers whether it worked. */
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
