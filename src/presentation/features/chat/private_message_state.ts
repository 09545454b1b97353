import type { TextKey } from '@/core/texts/text_table'
import type { ConversationCommand } from '@/domain/chat/chats/chat_command'
import type { PeerAction } from '@/presentation/shared/presence/peer_action'
import type { ReadingPlace } from './conversation/reading_place'
import type { PrivateMessageViewModel } from './models/private_message_view_model'

export type ChatScreenStatus = 'initial' | 'loading' | 'success' | 'failure'

export interface PrivateMessageState extends ChatPaginationState, ChatInputState {
  /** Of the opening. With `success`, no messages means that there are none. */
  readonly status: ChatScreenStatus
  /** Newest first. What has gone or expired is not in it, so no view has to look at the time. */
  readonly messages: readonly PrivateMessageViewModel[]
  /** 100 stands for more than 99. */
  readonly unreadCount: number
  readonly settings: ChatSettingViewModel
  readonly clearingHistory: boolean
  /** The peer has written since the user cleared the chat: `settleClearing` says whether that goes too. */
  readonly overtakenClearing: ConversationCommand | null
  /** What the peer is doing just now. */
  readonly messageAction: PeerAction | null
  /** The message in which a mention was tapped whose user is being looked for. */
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

/** What there is besides the messages on screen. */
export interface ChatPaginationState {
  /** Its user looks at older messages. */
  readonly isScrollUp: boolean
  /** Where its user left the chat the last time, and finds it again; null for the newest message. */
  readonly openedAt: ReadingPlace | null
  /** On the way to a message that stands far back. */
  readonly isOnWay: boolean
  /** `more` can be asked for with `loadOlder`; `deferred` cannot, while the peer blocks the user. */
  readonly olderHistory: 'more' | 'loading' | 'complete' | 'deferred'
  readonly newerHistory: NewerHistoryStatus
}

/**
 * What stands below the newest message: `loading` while much has to be caught up with, `incomplete` when the user
 * decides whether to go on (`loadNewer`) or to jump (`jumpToLatest`), `failed` with a way to try again
 * (`retryNewer`).
 */
export type NewerHistoryStatus = 'idle' | 'loading' | 'incomplete' | 'failed'

/** What the composer works on. The text stands in `ConversationWords`. */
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
  /** How long new messages live once they were seen; null when they stay. */
  readonly ttlSeconds: number | null
}

/**
 * - `denied`, `deniedForGood`: the microphone is not allowed, and the browser does or does not ask again.
 * - `asked`: the browser asks its user just now. There is nothing to be said.
 * - `justAllowed`: it is now, and the user can begin.
 * - `recordingElsewhere`: another chat is still recording, below this one.
 */
export type RecordingFailure =
  'denied' | 'deniedForGood' | 'asked' | 'justAllowed' | 'recordingElsewhere' | 'failed'

/** What the chat says once: see `useEffects`. */
export type PrivateMessageEffect =
  /** For a toast. */
  | { readonly name: 'notice'; readonly messageKey: TextKey }
  /** What became of a text that was sent. Some have a dialog of their own, and the next one waits until it is closed. */
  | { readonly name: 'sendFeedback'; readonly messageKey: TextKey }
  /** The user has chosen a message to answer or to edit. */
  | { readonly name: 'fieldWanted' }
  /** There is no recording, whatever the composer shows. */
  | { readonly name: 'recordingFailed'; readonly reason: RecordingFailure }
  /** From now on the microphone hears what is said. */
  | { readonly name: 'recordingStarted' }
  /** The microphone is gone. What was said until then waits for its user to send or to discard it. */
  | { readonly name: 'recordingInterrupted'; readonly seconds: number }
  | { readonly name: 'scrollToLatest' }
  /** The message that was looked for is in the list now. */
  | { readonly name: 'showMessage'; readonly localId: number; readonly as: 'quoted' | 'firstUnread' }
  /** A quoted message is on this device, but apart from those on screen: `watchReplyTarget` has it for a sheet. */
  | { readonly name: 'showReplyTarget'; readonly messageId: string }
  | { readonly name: 'openProfile'; readonly userId: string }
