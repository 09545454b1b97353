import type { ClipboardService } from '@/application/abstractions/clipboard_service'
import type { DomainEventStream } from '@/application/abstractions/domain_event_stream'
import type { SecureTimeService } from '@/application/abstractions/secure_time_service'
import type { VoiceRecorder } from '@/application/abstractions/voice_recorder'
import type { ConversationHistorySync } from '@/application/services/catching_up/conversation_history_sync'
import type { ChatPresenceService } from '@/application/services/presence/chat_presence_service'
import type { ChatRequests } from '@/application/services/socket/chat_requests'
import type { DeleteChatUseCase } from '@/application/use_cases/chat/delete_chat_use_case'
import type { DecryptMessageListUseCase } from '@/application/use_cases/message_encryption/decrypt_message_list_use_case'
import type { SendMediaMessageUseCase } from '@/application/use_cases/message_files/send_media_message_use_case'
import type { DeletePrivateMessageUseCase } from '@/application/use_cases/private_message/delete_private_message_use_case'
import type { EditPrivateMessageUseCase } from '@/application/use_cases/private_message/edit_private_message_use_case'
import type { RetryPrivateMessageUseCase } from '@/application/use_cases/private_message/retry_private_message_use_case'
import type { SendPrivateMessageSeenUseCase } from '@/application/use_cases/private_message/send_private_message_seen_use_case'
import type { SendPrivateMessageUseCase } from '@/application/use_cases/private_message/send_private_message_use_case'
import type { Guard } from '@/core/errors/guard'
import type { ConversationSyncRepository } from '@/domain/repositories/conversation_sync_repository'
import type { PrivateMessageRepository } from '@/domain/repositories/private_message_repository'
import type { UserProfileRepository } from '@/domain/repositories/user_profile_repository'
import type { UserSettingRepository } from '@/domain/repositories/user_setting_repository'
import type { PrivateFiles } from '@/platform/files/private_files'
import type { AppLifecycle } from '@/platform/lifecycle/app_lifecycle'

/** What an open chat works with. Each of its parts takes the few that it needs. */
export interface ChatServices {
  readonly messages: Pick<
    PrivateMessageRepository,
    'changedIds' | 'getVisible' | 'getMessages' | 'getReplyTargets' | 'getUnreadCount'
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
  readonly deleteMessage: Pick<DeletePrivateMessageUseCase, 'call'>
  readonly deleteChat: Pick<DeleteChatUseCase, 'call'>

  readonly privateFiles: Pick<PrivateFiles, 'write' | 'delete'>
  readonly sendMedia: Pick<SendMediaMessageUseCase, 'call'>
  /** Loaded with the first recording. */
  readonly recorder: () => VoiceRecorder
}
