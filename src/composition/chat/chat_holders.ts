import { InboxReconciliation } from '@/application/chat/catching_up/inbox_reconciliation'
import { DeleteChatUseCase } from '@/application/chat/chats/delete_chat_use_case'
import { GetDecryptedLastMessagePreviewUseCase } from '@/application/chat/chats/get_decrypted_last_message_preview_use_case'
import { DomainEventStream } from '@/application/events/domain_event_stream'
import { ChatPresenceService } from '@/application/presence/chat_presence_service'
import { RefreshProfilesUseCase } from '@/application/profile/refresh_profiles_use_case'
import { ChatCommandRepository } from '@/domain/chat/chats/chat_command_repository'
import { ChatRepository } from '@/domain/chat/chats/chat_repository'
import { NetworkAvailability } from '@/domain/device/network_availability'
import { UserSettingRepository } from '@/domain/settings/user_setting_repository'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { ChatCubit } from '@/presentation/features/chat/chats/chat_cubit'

export function createChatCubit(get: Lookup, accountId: string): ChatCubit {
  return new ChatCubit(accountId, {
    chats: get(ChatRepository),
    previews: get(GetDecryptedLastMessagePreviewUseCase),
    refreshProfiles: get(RefreshProfilesUseCase),
    deleteChat: get(DeleteChatUseCase),
    commands: get(ChatCommandRepository),
    inbox: get(InboxReconciliation),
    settings: get(UserSettingRepository),
    network: get(NetworkAvailability),
    events: get(DomainEventStream),
    presence: get(ChatPresenceService),
  })
}
