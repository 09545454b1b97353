import { DomainEventStream } from '@/application/abstractions/domain_event_stream'
import { InboxReconciliation } from '@/application/services/catching_up/inbox_reconciliation'
import { DeleteChatUseCase } from '@/application/use_cases/chat/delete_chat_use_case'
import { GetDecryptedLastMessagePreviewUseCase } from '@/application/use_cases/chat/get_decrypted_last_message_preview_use_case'
import { MarkChatAsReadUseCase } from '@/application/use_cases/chat/mark_chat_as_read_use_case'
import { RefreshProfilesUseCase } from '@/application/use_cases/profile/refresh_profiles_use_case'
import { NetworkAvailability } from '@/domain/ports/network_availability'
import { ChatCommandRepository } from '@/domain/repositories/chat_command_repository'
import { ChatRepository } from '@/domain/repositories/chat_repository'
import { UserSettingRepository } from '@/domain/repositories/user_setting_repository'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { ChatBloc } from '@/presentation/features/chat/chat_bloc'

export function createChatBloc(get: Lookup, accountId: string): ChatBloc {
  return new ChatBloc(accountId, {
    chats: get(ChatRepository),
    previews: get(GetDecryptedLastMessagePreviewUseCase),
    refreshProfiles: get(RefreshProfilesUseCase),
    markAsRead: get(MarkChatAsReadUseCase),
    deleteChat: get(DeleteChatUseCase),
    commands: get(ChatCommandRepository),
    inbox: get(InboxReconciliation),
    settings: get(UserSettingRepository),
    network: get(NetworkAvailability),
    events: get(DomainEventStream),
  })
}
