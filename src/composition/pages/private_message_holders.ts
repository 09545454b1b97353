import { ClipboardService } from '@/application/abstractions/clipboard_service'
import { DomainEventStream } from '@/application/abstractions/domain_event_stream'
import { SecureTimeService } from '@/application/abstractions/secure_time_service'
import { VoiceRecorder } from '@/application/abstractions/voice_recorder'
import { ConversationHistorySync } from '@/application/services/catching_up/conversation_history_sync'
import { MessageDrafts } from '@/application/services/drafts/message_drafts'
import { ChatPresenceService } from '@/application/services/presence/chat_presence_service'
import { ChatRequests } from '@/application/services/socket/chat_requests'
import { DeleteChatUseCase } from '@/application/use_cases/chat/delete_chat_use_case'
import { DecryptMessageListUseCase } from '@/application/use_cases/message_encryption/decrypt_message_list_use_case'
import { SendMediaMessageUseCase } from '@/application/use_cases/message_files/send_media_message_use_case'
import { DeletePrivateMessageUseCase } from '@/application/use_cases/private_message/delete_private_message_use_case'
import { EditPrivateMessageUseCase } from '@/application/use_cases/private_message/edit_private_message_use_case'
import { RetryPrivateMessageUseCase } from '@/application/use_cases/private_message/retry_private_message_use_case'
import { SendPrivateMessageSeenUseCase } from '@/application/use_cases/private_message/send_private_message_seen_use_case'
import { SendPrivateMessageUseCase } from '@/application/use_cases/private_message/send_private_message_use_case'
import { Guard } from '@/core/errors/guard'
import type { Conversation } from '@/domain/entities/chat/conversation'
import { ConversationSyncRepository } from '@/domain/repositories/conversation_sync_repository'
import { PrivateMessageRepository } from '@/domain/repositories/private_message_repository'
import { UserProfileRepository } from '@/domain/repositories/user_profile_repository'
import { UserSettingRepository } from '@/domain/repositories/user_setting_repository'
import { PrivateFiles } from '@/platform/files/private_files'
import { AppLifecycle } from '@/platform/lifecycle/app_lifecycle'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { ComposerCubit } from '@/presentation/features/private_message/composer/composer_cubit'
import { PrivateMessageBloc } from '@/presentation/features/private_message/private_message_bloc'
import { InitEvent } from '@/presentation/features/private_message/private_message_event'
import { createMessageFilesCubit } from './profile_holders'

/** It begins to read at once: the page that shows the chat is built meanwhile. */
export function createPrivateMessageBloc(get: Lookup, conversation: Conversation): PrivateMessageBloc {
  const files = createMessageFilesCubit(get, conversation.accountId)
  const bloc = new PrivateMessageBloc(conversation, files, {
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
    deleteMessage: get(DeletePrivateMessageUseCase),
    deleteChat: get(DeleteChatUseCase),
    privateFiles: get(PrivateFiles),
    sendMedia: get(SendMediaMessageUseCase),
    recorder: () => get(VoiceRecorder),
  })
  bloc.add(new InitEvent())
  return bloc
}

export function createComposerCubit(get: Lookup, chat: PrivateMessageBloc): ComposerCubit {
  return new ComposerCubit(chat, get(MessageDrafts))
}
