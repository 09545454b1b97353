import type { LoadedHistoryPage } from './history_pages'

export type HistoryRequestKind = 'older' | 'newer' | 'jump'

/** A running request for a part of a conversation's history. */
export interface ActiveHistoryRequest {
  readonly kind: HistoryRequestKind
  /** The request was not started by the user. */
  readonly isInBackground: boolean
  /** Newer messages are being fetched, and the screen may show that. */
  readonly isRecovering: boolean
}

export interface HistorySyncUpdate extends ActiveHistoryRequest {
  /** False for the last update of a request. */
  readonly active: boolean
  readonly page: LoadedHistoryPage | null
  readonly failed: boolean
  /** Whether the peer still blocks the account; null unless the server has refused the request because of that. */
  readonly stillBlocked: boolean | null
}
