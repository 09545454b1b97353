import { CancellationToken } from '@/core/network/cancellation_token'
import type { HelpRepository } from '@/domain/help/help_repository'
import type { HelpHistory, HelpKind } from '@/domain/help/help_submission'
import { Cubit } from '@/platform/state_holders/cubit'

export interface HelpHistoryState {
  /** Counts from 1. */
  readonly page: number
  readonly status: 'loading' | 'loaded' | 'failed'
  readonly history: HelpHistory
}

const nothing: HelpHistory = { items: [], hasMore: false }

/** The user's earlier support requests or reports, page by page. */
export class HelpHistoryCubit extends Cubit<HelpHistoryState> {
  private readonly cancelToken = new CancellationToken()

  constructor(
    readonly kind: HelpKind,
    private readonly help: Pick<HelpRepository, 'getHistory'>,
  ) {
    super({ page: 1, status: 'loading', history: nothing })
    this.own(() => this.cancelToken.cancel())
  }

  readonly load = async (page = this.state.page): Promise<void> => {
    const wanted = this.begin('load')
    this.emit({ page, status: 'loading', history: nothing })
    const answer = await this.help.getHistory(this.kind, page, this.cancelToken)
    if (!wanted()) return
    this.patch(answer.ok ? { status: 'loaded', history: answer.value } : { status: 'failed' })
  }
}
