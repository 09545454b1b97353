import type { TextKey } from '@/core/texts/text_table'
import type { ChatViewModel } from './models/chat_view_model'

/**
 * - `loading`: nothing is known yet, neither here nor from the server.
 * - `offline`: there are no chats here, and the server has not told whether it has some.
 * - `failed`: the stored chats could not be read.
 */
export type ChatListStatus = 'loading' | 'success' | 'offline' | 'failed'

export interface ChatState {
  readonly status: ChatListStatus
  /** Sorted with `compareChats`. */
  readonly chats: readonly ChatViewModel[]
  /** Whether there may be more chats, on this device or on the server. */
  readonly hasMore: boolean
  /** The ids of the peers whose conversations are being cleared or deleted by the actions of this list. */
  readonly busyPeerIds: ReadonlySet<string>
  /**
   * The ids of the peers whose conversations may have got new messages after the user had cleared them, but before the
   * server knew. The open chat asks the user whether to clear those, too.
   */
  readonly undecidedPeerIds: ReadonlySet<string>
}

/** An error that the page shows once. */
export interface ChatEffect {
  readonly messageKey: TextKey
  /** Runs the failed work again. Absent if the page should not offer a retry. */
  readonly retry?: () => void
}
