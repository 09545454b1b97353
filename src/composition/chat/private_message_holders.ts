import { ConversationHistorySync } from '@/application/chat/catching_up/conversation_history_sync'
import { DeleteChatUseCase } from '@/application/chat/chats/delete_chat_use_case'
import { DecryptMessageListUseCase } from '@/application/chat/encryption/decrypt_message_list_use_case'
import { SendMediaMessageUseCase } from '@/application/chat/files/send_media_message_use_case'
import { UnsentRecordings } from '@/application/chat/files/unsent_recordings'
import { DeletePrivateMessageUseCase } from '@/application/chat/messages/delete_private_message_use_case'
import { EditPrivateMessageUseCase } from '@/application/chat/messages/edit_private_message_use_case'
import { RetryPrivateMessageUseCase } from '@/application/chat/messages/retry_private_message_use_case'
import { SendPrivateMessageSeenUseCase } from '@/application/chat/messages/send_private_message_seen_use_case'
import { SendPrivateMessageUseCase } from '@/application/chat/messages/send_private_message_use_case'
import { UnsentWords } from '@/application/chat/messages/unsent_words'
import { ClipboardService } from '@/application/device/clipboard_service'
import { SecureTimeService } from '@/application/device/secure_time_service'
import { DomainEventStream } from '@/application/events/domain_event_stream'
import { VoiceRecorder } from '@/application/media/voice_recorder'
import { ChatPresenceService } from '@/application/presence/chat_presence_service'
import { ChatRequests } from '@/application/socket/chat_requests'
import { createMessageFilesCubit } from '@/composition/profile/profile_holders'
import { Guard } from '@/core/errors/guard'
import { ChatCommandRepository } from '@/domain/chat/chats/chat_command_repository'
import type { Conversation } from '@/domain/chat/chats/conversation'
import { ConversationSyncRepository } from '@/domain/chat/history/conversation_sync_repository'
import { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import { UserProfileRepository } from '@/domain/profile/user_profile_repository'
import { UserSettingRepository } from '@/domain/settings/user_setting_repository'
import { PrivateFiles } from '@/platform/files/private_files'
import { AppLifecycle } from '@/platform/lifecycle/app_lifecycle'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { ComposerCubit } from '@/presentation/features/chat/composer/composer_cubit'
import { PrivateMessageCubit } from '@/presentation/features/chat/private_message_cubit'

/** The returned state holder starts to load at once, while the page of the chat is still being built. */
export function createPrivateMessageCubit(
  get: Lookup,
  conversation: Conversation,
  isAtNewest = false,
): PrivateMessageCubit {
  const files = createMessageFilesCubit(get, conversation.accountId)
  const chat = new PrivateMessageCubit(conversation, files, {
    messages: get(PrivateMessageRepository),
    decryption: get(DecryptMessageListUseCase),
    conversations: get(ConversationSyncRepository),
    history: get(ConversationHistorySync),
    settings: get(UserSettingRepository),
    profiles: get(UserProfileRepository),
    events: get(DomainEventStream),
    presence: get(ChatPresenceService),
    lifecycle: get(AppLifecycle),
    requests: get(ChatRequests),
    time: get(SecureTimeService),
    clipboard: get(ClipboardService),
    guard: get(Guard),
    sendText: get(SendPrivateMessageUseCase),
    sendSeen: get(SendPrivateMessageSeenUseCase),
    retry: get(RetryPrivateMessageUseCase),
    edit: get(EditPrivateMessageUseCase),
    words: get(UnsentWords).of(conversation),
    deleteMessage: get(DeletePrivateMessageUseCase),
    deleteChat: get(DeleteChatUseCase),
    commands: get(ChatCommandRepository),
    privateFiles: get(PrivateFiles),
    sendMedia: get(SendMediaMessageUseCase),
    recordings: get(UnsentRecordings),
    recorder: () => get(VoiceRecorder),
  })
  void chat.open({ isAtNewest })
  return chat
}

export function createComposerCubit(get: Lookup, chat: PrivateMessageCubit): ComposerCubit {
  return new ComposerCubit(chat, get(UnsentWords).of(chat.conversation))
}
