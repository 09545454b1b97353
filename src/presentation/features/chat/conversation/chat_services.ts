import type { ConversationHistorySync } from '@/application/chat/catching_up/conversation_history_sync'
import type { DeleteChatUseCase } from '@/application/chat/chats/delete_chat_use_case'
import type { DecryptMessageListUseCase } from '@/application/chat/encryption/decrypt_message_list_use_case'
import type { SendMediaMessageUseCase } from '@/application/chat/files/send_media_message_use_case'
import type { UnsentRecordings } from '@/application/chat/files/unsent_recordings'
import type { ConversationWords } from '@/application/chat/messages/conversation_words'
import type { DeletePrivateMessageUseCase } from '@/application/chat/messages/delete_private_message_use_case'
import type { EditPrivateMessageUseCase } from '@/application/chat/messages/edit_private_message_use_case'
import type { RetryPrivateMessageUseCase } from '@/application/chat/messages/retry_private_message_use_case'
import type { SendPrivateMessageSeenUseCase } from '@/application/chat/messages/send_private_message_seen_use_case'
import type { SendPrivateMessageUseCase } from '@/application/chat/messages/send_private_message_use_case'
import type { ClipboardService } from '@/application/device/clipboard_service'
import type { SecureTimeService } from '@/application/device/secure_time_service'
import type { DomainEventStream } from '@/application/events/domain_event_stream'
import type { VoiceRecorder } from '@/application/media/voice_recorder'
import type { ChatPresenceService } from '@/application/presence/chat_presence_service'
import type { ChatRequests } from '@/application/socket/chat_requests'
import type { Guard } from '@/core/errors/guard'
import type { ChatCommandRepository } from '@/domain/chat/chats/chat_command_repository'
import type { ConversationSyncRepository } from '@/domain/chat/history/conversation_sync_repository'
import type { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import type { UserProfileRepository } from '@/domain/profile/user_profile_repository'
import type { UserSettingRepository } from '@/domain/settings/user_setting_repository'
import type { PrivateFiles } from '@/platform/files/private_files'
import type { AppLifecycle } from '@/platform/lifecycle/app_lifecycle'

/** The services that an open chat uses. Each of its parts takes only the few that it needs. */
export interface ChatServices {
  readonly messages: Pick<
    PrivateMessageRepository,
    | 'changedIds'
    | 'getVisible'
    | 'getMessages'
    | 'getReplyTargets'
    | 'getGone'
    | 'getUnreadCount'
    | 'getFirstUnread'
  >
  readonly decryption: Pick<DecryptMessageListUseCase, 'call'>
  readonly conversations: Pick<ConversationSyncRepository, 'syncState' | 'watchHistoryRecoveryNeeded'>
  readonly history: Pick<ConversationHistorySync, 'watch'>
  readonly settings: Pick<UserSettingRepository, 'get' | 'upsert' | 'delete'>
  readonly profiles: Pick<UserProfileRepository, 'getUserIdByUserName'>
  readonly events: DomainEventStream
  readonly presence: ChatPresenceService
  readonly lifecycle: AppLifecycle
  readonly requests: Pick<ChatRequests, 'action'>
  readonly time: SecureTimeService
  readonly clipboard: ClipboardService
  readonly guard: Guard

  readonly sendText: Pick<SendPrivateMessageUseCase, 'call'>
  readonly sendSeen: Pick<SendPrivateMessageSeenUseCase, 'call' | 'observeOrdinary'>
  readonly retry: Pick<RetryPrivateMessageUseCase, 'call'>
  readonly edit: Pick<EditPrivateMessageUseCase, 'call'>
  readonly words: ConversationWords
  readonly deleteMessage: Pick<DeletePrivateMessageUseCase, 'call'>
  readonly deleteChat: Pick<DeleteChatUseCase, 'call'>
  readonly commands: Pick<ChatCommandRepository, 'watchUndecided' | 'dropUndecided'>

  readonly privateFiles: Pick<PrivateFiles, 'write' | 'writeAt' | 'delete'>
  readonly sendMedia: Pick<SendMediaMessageUseCase, 'call'>
  readonly recordings: Pick<UnsentRecordings, 'note' | 'forget' | 'untilCleared' | 'clearingEnded'>
  /** A function, so that the recorder is created only when it is first needed. */
  readonly recorder: () => VoiceRecorder
}
