import type { VideoSelection } from '@/application/chat/files/send_media_message_use_case'
import type { PerformMessageActionType } from '@/domain/chat/messages/message_action_type'
import type { PrivateMessageViewModel } from './models/private_message_view_model'

type Message = PrivateMessageViewModel

// History

/** Opens the chat, or tries it again after a failure. */
export class InitEvent {}

/** The list comes near its oldest message. It may say so as often as it likes. */
export class LoadMoreEvent {}

export class LoadNewerMessagesEvent {}

export class RetryNewerMessagesEvent {}

export class JumpToLatestEvent {}

export class ScrollToLatestTappedEvent {}

/** The user wants to go on where there is something unread. */
export class ShowFirstUnreadEvent {}

/** The user has scrolled to the newest message; the list's own scrolling does not count. */
export class LatestMessageEdgeReachedEvent {}

/** The peer no longer blocks the user. */
export class HistoryAccessRestoredEvent {}

/** Whether the newest message is out of sight. */
export class ScrollListenerEvent {
  constructor(readonly isScrollUp: boolean) {}
}

// Messages

/** Uncovers a timed picture, video or voice. To see a peer's starts its time. */
export class RevealTimedFileMessageEvent {
  constructor(readonly message: Message) {}
}

/** `report` is the menu's own matter. */
export class PerformMessageActionEvent {
  constructor(
    readonly action: Exclude<PerformMessageActionType, 'report'>,
    readonly message: Message,
    readonly deleteForEveryone = false,
  ) {}
}

export class SelectMessageForReplyEvent {
  constructor(readonly message: Message) {}
}

export class CancelReplyEvent {}

/** The quote in a message was tapped: an effect says where the quoted message is. */
export class OpenLocalReplyTargetEvent {
  constructor(readonly message: Message) {}
}

/** The name is without its "@". */
export class MentionTappedEvent {
  constructor(
    readonly userName: string,
    readonly localId: number,
  ) {}
}

// Writing

export class SendMessageEvent {
  constructor(
    readonly text: string,
    /** What `MessageDrafts` calls the text. */
    readonly draftId?: string,
  ) {}
}

/** `typing` with each change of a text that is not empty, `stop` when it is. */
export class SendMessageActionEvent {
  constructor(readonly type: 'typing' | 'stop') {}
}

export class SaveMessageEditEvent {
  constructor(readonly text: string) {}
}

export class CancelMessageEditEvent {}

// Pictures, videos and voices. `PrivateMessageBloc.files` moves them when they are there.

/** A picked and cropped picture. */
export class ProcessAndSendImageEvent {
  constructor(
    readonly file: Blob,
    readonly displayName: string,
  ) {}
}

export class SendVideoEvent {
  constructor(
    readonly file: Blob,
    readonly displayName: string,
    readonly selection: VideoSelection,
  ) {}
}

export class CheckPermissionAndStartRecordingEvent {}

export class SendRecordingEvent {
  constructor(readonly durationSeconds: number) {}
}

/** Does no harm when nothing is being recorded. */
export class CancelRecordingEvent {}

// The conversation

/** Null lets new messages stay. */
export class UpdateChatSecuritySettingsEvent {
  constructor(readonly ttlSeconds: number | null) {}
}

export class ClearChatHistoryRequested {
  constructor(readonly forEveryone: boolean) {}
}

export type PrivateMessageEvent =
  | InitEvent
  | LoadMoreEvent
  | LoadNewerMessagesEvent
  | RetryNewerMessagesEvent
  | JumpToLatestEvent
  | ScrollToLatestTappedEvent
  | ShowFirstUnreadEvent
  | LatestMessageEdgeReachedEvent
  | HistoryAccessRestoredEvent
  | ScrollListenerEvent
  | RevealTimedFileMessageEvent
  | PerformMessageActionEvent
  | SelectMessageForReplyEvent
  | CancelReplyEvent
  | OpenLocalReplyTargetEvent
  | MentionTappedEvent
  | SendMessageEvent
  | SendMessageActionEvent
  | SaveMessageEditEvent
  | CancelMessageEditEvent
  | ProcessAndSendImageEvent
  | SendVideoEvent
  | CheckPermissionAndStartRecordingEvent
  | SendRecordingEvent
  | CancelRecordingEvent
  | UpdateChatSecuritySettingsEvent
  | ClearChatHistoryRequested
