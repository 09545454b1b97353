import type { LoadedHistoryPage } from './history_pages'

export type HistoryRequestKind = 'older' | 'newer' | 'jump'

/** What is being fetched of a conversation's history. */
export interface ActiveHistoryRequest {
  readonly kind: HistoryRequestKind
  /** Nobody has asked for it. */
  readonly isInBackground: boolean
  /** Newer messages are on their way, and the user may see that. */
  readonly isRecovering: boolean
}

export interface HistorySyncUpdate extends ActiveHistoryRequest {
  /** False for the last update of a request. */
  readonly active: boolean
  readonly page: LoadedHistoryPage | null
  readonly failed: boolean
  /** Whether the peer blocks the account, when the server has refused because of that. */
  readonly stillBlocked: boolean | null
}
