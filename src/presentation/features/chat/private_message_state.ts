import type { TextKey } from '@/core/texts/text_table'
import type { ConversationCommand } from '@/domain/chat/chats/chat_command'
import type { PeerAction } from '@/presentation/shared/presence/peer_action'
import type { ReadingPlace } from './conversation/reading_place'
import type { PrivateMessageViewModel } from './models/private_message_view_model'

export type ChatScreenStatus = 'initial' | 'loading' | 'success' | 'failure'

export interface PrivateMessageState extends ChatPaginationState, ChatInputState {
  /** How far the chat has been opened. With `success`, an empty list means that no messages were found. */
  readonly status: ChatScreenStatus
  /** Newest first. Deleted and expired messages are left out, so no view has to check the time. */
  readonly messages: readonly PrivateMessageViewModel[]
  /** 100 stands for more than 99. */
  readonly unreadCount: number
  readonly settings: ChatSettingViewModel
  readonly clearingHistory: boolean
  /**
   * Set if new messages may have come after the user had cleared the chat: `settleClearing` decides whether to clear
   * them, too.
   */
  readonly overtakenClearing: ConversationCommand | null
  /** What the peer is doing just now. */
  readonly messageAction: PeerAction | null
  /** The local id of the message in which a mention was tapped, while the mentioned user is being looked up. */
  readonly mentionLoadingId: number | null
}

export const initialState: PrivateMessageState = {
  status: 'initial',
  messages: [],
  unreadCount: 0,
  settings: { ttlSeconds: null },
  clearingHistory: false,
  overtakenClearing: null,
  messageAction: null,
  mentionLoadingId: null,
  isScrollUp: false,
  openedAt: null,
  isOnWay: false,
  olderHistory: 'more',
  newerHistory: 'idle',
  replyingToMessage: null,
  editing: null,
  isRecording: false,
}

/** Where the user is in the history, and how much of it is loaded. */
export interface ChatPaginationState {
  /** Whether the user has scrolled up to older messages. */
  readonly isScrollUp: boolean
  /** Where the chat opens, because the user left it there the last time; null for the newest message. */
  readonly openedAt: ReadingPlace | null
  /** Whether messages are being loaded to show one that is far back. */
  readonly isOnWay: boolean
  /** `more`: `loadOlder` can load older messages. `deferred`: it cannot, because the peer blocks the user. */
  readonly olderHistory: 'more' | 'loading' | 'complete' | 'deferred'
  readonly newerHistory: NewerHistoryStatus
}

/**
 * What is shown below the newest message:
 * - `loading`: missing messages are being fetched.
 * - `incomplete`: the user decides whether to load more (`loadNewer`) or to jump to the newest (`jumpToLatest`).
 * - `failed`: the user can try again (`retryNewer`).
 */
export type NewerHistoryStatus = 'idle' | 'loading' | 'incomplete' | 'failed'

/** The state of the composer, except for its text, which is in `ConversationWords`. */
export interface ChatInputState {
  readonly replyingToMessage: PrivateMessageViewModel | null
  readonly editing: EditedMessage | null
  readonly isRecording: boolean
}

export interface EditedMessage {
  readonly message: PrivateMessageViewModel
  readonly isSaving: boolean
}

export interface ChatSettingViewModel {
  /** How long new messages live once they were seen; null if they stay. */
  readonly ttlSeconds: number | null
}

/**
 * - `denied`, `deniedForGood`: the microphone is not allowed, and the browser will or will not ask again.
 * - `asked`: the browser is asking the user right now. No notice is needed.
 * - `justAllowed`: the user has just allowed the microphone, and can start a recording now.
 * - `recordingElsewhere`: another chat, which is open below this one, is still recording.
 */
export type RecordingFailure =
  'denied' | 'deniedForGood' | 'asked' | 'justAllowed' | 'recordingElsewhere' | 'failed'

/** One-time events of the chat: see `useEffects`. */
export type PrivateMessageEffect =
  /** A text to show as a toast. */
  | { readonly name: 'notice'; readonly messageKey: TextKey }
  /**
   * Tells what became of something that the user has written or sent, for example that the server has refused it. Some
   * notices open a dialog; a notice of another kind waits until the dialog is closed.
   */
  | { readonly name: 'sendFeedback'; readonly messageKey: TextKey }
  /** The text field should get the focus, because the user has chosen a message to answer or to edit. */
  | { readonly name: 'fieldWanted' }
  /**
   * The recording has failed or could not start. Unless the reason is `justAllowed`, the composer must then show no
   * recording.
   */
  | { readonly name: 'recordingFailed'; readonly reason: RecordingFailure }
  /** From now on the microphone hears what is said. */
  | { readonly name: 'recordingStarted' }
  /** The microphone was lost. The user decides whether to send or to discard what was recorded until then. */
  | { readonly name: 'recordingInterrupted'; readonly seconds: number }
  | { readonly name: 'scrollToLatest' }
  /** The list should scroll to this message, which has been loaded. */
  | { readonly name: 'showMessage'; readonly localId: number; readonly as: 'quoted' | 'firstUnread' }
  /** The quoted message could not be loaded into the list. A sheet shows it with `watchReplyTarget`. */
  | { readonly name: 'showReplyTarget'; readonly messageId: string }
  | { readonly name: 'openProfile'; readonly userId: string }
