import type { ReactNode } from 'react'
import { AccountSafeguards } from '@/application/account/account_safeguards'
import { UserProfileRepository } from '@/domain/profile/user_profile_repository'
import { AppNavigator } from '@/platform/navigation/navigator'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { ConnectionIndicator } from '@/presentation/app/navigation/connection_indicator'
import { MenuButton } from '@/presentation/app/navigation/menu_button'
import { SecurityRouteBuilder } from '@/presentation/features/account/security/routing/security_route_builder'
import { ChatListPage } from '@/presentation/features/chat/chats/pages/chat_list_page'
import { PrivateMessageRouteBuilder } from '@/presentation/features/chat/routing/private_message_route_builder'
import { SearchCubit } from '@/presentation/features/explore/search_cubit'
import { SearchPage } from '@/presentation/features/explore/search_page'
import { BackupAwarenessCubit } from '@/presentation/features/guidance/backup_awareness_cubit'
import { BackupWarningButton } from '@/presentation/features/guidance/backup_warning_button'
import { UserProfileRouteBuilder } from '@/presentation/features/profile/routing/user_profile_route_builder'
import { createChatCubit } from './chat_holders'

export function buildChatList(get: Lookup, accountId: string): ReactNode {
  const openChat = (peerId: string) => get(PrivateMessageRouteBuilder).openChat({ accountId, peerId })
  const openProfile = (userId: string) =>
    void get(AppNavigator).push(() => get(UserProfileRouteBuilder).buildProfile({ userId }))
  const createCubit = () => new SearchCubit(get(UserProfileRepository))
  return (
    <ChatListPage
      createCubit={() => createChatCubit(get, accountId)}
      leading={<MenuButton />}
      actions={
        <>
          <ConnectionIndicator />
          <BackupWarningButton
            createCubit={() => new BackupAwarenessCubit(accountId, get(AccountSafeguards))}
            openBackup={() => void get(AppNavigator).push(() => get(SecurityRouteBuilder).buildBackup())}
          />
        </>
      }
      openChat={openChat}
      openSearch={() =>
        void get(AppNavigator).push(() => <SearchPage createCubit={createCubit} onChosen={openProfile} />)
      }
    />
  )
}
