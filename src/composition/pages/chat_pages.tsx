import type { ReactNode } from 'react'
import { DomainEventStream } from '@/application/abstractions/domain_event_stream'
import { InboxReconciliation } from '@/application/services/catching_up/inbox_reconciliation'
import { DeleteChatUseCase } from '@/application/use_cases/chat/delete_chat_use_case'
import { GetDecryptedLastMessagePreviewUseCase } from '@/application/use_cases/chat/get_decrypted_last_message_preview_use_case'
import { MarkChatAsReadUseCase } from '@/application/use_cases/chat/mark_chat_as_read_use_case'
import { RefreshProfilesUseCase } from '@/application/use_cases/profile/refresh_profiles_use_case'
import { NetworkAvailability } from '@/domain/ports/network_availability'
import { ChatCommandRepository } from '@/domain/repositories/chat_command_repository'
import { ChatRepository } from '@/domain/repositories/chat_repository'
import { UserProfileRepository } from '@/domain/repositories/user_profile_repository'
import { UserSettingRepository } from '@/domain/repositories/user_setting_repository'
import { AppNavigator } from '@/platform/navigation/navigator'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { ConnectionIndicator } from '@/presentation/app/navigation/connection_indicator'
import { MenuButton } from '@/presentation/app/navigation/menu_button'
import { ChatBloc } from '@/presentation/features/chat/chat_bloc'
import { ChatListPage } from '@/presentation/features/chat/pages/chat_list_page'
import { PrivateMessageRouteBuilder } from '@/presentation/features/private_message/routing/private_message_route_builder'
import { SearchCubit } from '@/presentation/features/search/search_cubit'
import { SearchPage } from '@/presentation/features/search/search_page'

export function buildChatList(get: Lookup, accountId: string): ReactNode {
  const openChat = (peerId: string) => get(PrivateMessageRouteBuilder).openChat({ accountId, peerId })
  const createCubit = () => new SearchCubit(get(UserProfileRepository))
  return (
    <ChatListPage
      createBloc={() => createChatBloc(get, accountId)}
      leading={<MenuButton />}
      connection={<ConnectionIndicator />}
      openChat={openChat}
      openSearch={() =>
        void get(AppNavigator).push(() => <SearchPage createCubit={createCubit} onChosen={openChat} />)
      }
    />
  )
}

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
