import type { TextKey } from '@/core/texts/text_table'
import type { ChatViewModel } from './models/chat_view_model'

/**
 * - `loading`: nothing is known yet, neither here nor from the server.
 * - `offline`: there are no chats here, and the server could not be asked whether it has some.
 * - `failed`: the stored chats could not be read.
 */
export type ChatListStatus = 'loading' | 'success' | 'offline' | 'failed'

export interface ChatState {
  readonly status: ChatListStatus
  /** In their order. */
  readonly chats: readonly ChatViewModel[]
  /** Here or on the server. */
  readonly hasMore: boolean
  /** The conversations that are just being cleared or deleted on this device, by their peers. */
  readonly busyPeerIds: ReadonlySet<string>
  /** Those that news reached while they were cleared, by their peers. The chat itself asks what becomes of the news. */
  readonly undecidedPeerIds: ReadonlySet<string>
}

/** What went wrong, once. */
export interface ChatEffect {
  readonly messageKey: TextKey
  /** Where it helps to try again. */
  readonly retry?: () => void
}
