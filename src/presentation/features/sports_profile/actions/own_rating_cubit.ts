import type {
  OwnSportsRating,
  SportsProfileActionsRepository,
  SportsProfileKey,
} from '@/domain/sports_profile/sports_profile_actions'
import { Cubit } from '@/platform/state_holders/cubit'
import { errorNotice, type Notice } from '@/presentation/shared/notices/notice'

interface OwnRatingState {
  /** Null until it is known; one that cannot be had is not missed. */
  readonly rating: OwnSportsRating | null
  readonly isBusy: boolean
}

/** How the viewer rates somebody with whom they have worked. */
export class OwnRatingCubit extends Cubit<OwnRatingState, Notice> {
  constructor(
    private readonly key: SportsProfileKey,
    private readonly actions: Pick<SportsProfileActionsRepository, 'getRating' | 'rate'>,
  ) {
    super({ rating: null, isBusy: false })
  }

  readonly load = async (): Promise<void> => {
    const wanted = this.begin('rating')
    const rating = await this.actions.getRating(this.key)
    if (wanted() && rating.ok) this.patch({ rating: rating.value })
  }

  /** Answers whether the service has taken it. */
  readonly rate = async (score: number): Promise<boolean> => {
    const wanted = this.begin('rating')
    this.patch({ isBusy: true })
    const rated = await this.actions.rate(this.key, score)
    if (!wanted()) return false
    this.patch({ isBusy: false, ...(rated.ok && { rating: rated.value }) })
    if (!rated.ok) this.announce(errorNotice(rated.failure))
    return rated.ok
  }
}
