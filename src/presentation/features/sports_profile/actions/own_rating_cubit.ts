import type {
  OwnSportsRating,
  SportsProfileActionsRepository,
  SportsProfileKey,
} from '@/domain/sports_profile/sports_profile_actions'
import { Cubit } from '@/platform/state_holders/cubit'
import { errorNotice, type Notice } from '@/presentation/shared/notices/notice'

interface OwnRatingState {
  /** Null until it has loaded. If that fails, there is no message, but also no button to rate. */
  readonly rating: OwnSportsRating | null
  readonly isBusy: boolean
}

/** The viewer's rating of somebody with whom they have worked. */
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

  /** Returns whether the service has accepted the rating. */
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
