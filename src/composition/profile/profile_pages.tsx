/*
 * Builds the profile page, the user's own information page and the blocked users page, handing
 * each its cubit factories and its ways onward. The own profile leads to the information page; the
 * other two can open a chat. Every dependency comes through `get`, which the callbacks keep, so
 * cubits and route builders are looked up only when a page calls for them. The builders share no
 * state but the signed-in account in AuthStateManager.
 */
import type { ReactNode } from 'react'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { AppNavigator } from '@/platform/navigation/navigator'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { PrivateMessageRouteBuilder } from '@/presentation/features/chat/routing/private_message_route_builder'
import { HelpRouteBuilder } from '@/presentation/features/help/routing/help_route_builder'
import { BlockedUsersPage } from '@/presentation/features/profile/blocked_users/blocked_users_page'
import { UserProfileInfoPage } from '@/presentation/features/profile/information/user_profile_info_page'
import type { ProfileRoute } from '@/presentation/features/profile/routing/user_profile_route_builder'
import { UserProfilePage } from '@/presentation/features/profile/user_profile/user_profile_page'
import { WalletRouteBuilder } from '@/presentation/features/wallet/routing/wallet_route_builder'
import {
  createBlockedUsersCubit,
  createProfileMediaCubit,
  createUserProfileCubit,
  createUserProfileInfoCubit,
} from './profile_holders'

export function buildProfile(get: Lookup, { userId, isFromChat = false }: ProfileRoute): ReactNode {
  const account = get(AuthStateManager).currentAuthState.currentUser
  // Ids are compared without regard to case, so 'AB12' and 'ab12' are one user. With nobody signed
  // in the left side is undefined, which equals no string, and the profile counts as somebody
  // else's.
  const isOwn = account?.userId.toLowerCase() === userId.toLowerCase()
  const openInformation = () => void get(AppNavigator).push(() => buildProfileInfo(get))
  return (
    <UserProfilePage
      userId={userId}
      own={isOwn ? { mobileNumber: account.mobileNumber, openInformation } : null}
      isFromChat={isFromChat}
      createCubit={() => createUserProfileCubit(get, userId)}
      createMedia={() => createProfileMediaCubit(get, userId)}
      createBlocks={() => createBlockedUsersCubit(get)}
      openChat={() => openChat(get, userId, true)}
      openReport={() =>
        account && get(HelpRouteBuilder).openReport(account.userId, { type: 'PersonalProfile', userId })
      }
    />
  )
}

export function buildProfileInfo(get: Lookup): ReactNode {
  const accountId = get(AuthStateManager).currentUserId ?? ''
  return (
    <UserProfileInfoPage
      createCubit={() => createUserProfileInfoCubit(get)}
      openVerification={() => get(WalletRouteBuilder).openVerification({ accountId })}
    />
  )
}

export function buildBlockedUsers(get: Lookup): ReactNode {
  return (
    <BlockedUsersPage
      createCubit={() => createBlockedUsersCubit(get)}
      openChat={(userId) => openChat(get, userId)}
    />
  )
}

/**
 * Reads the account at the moment of the call, and does nothing if nobody is signed in. A profile
 * passes true for isReplacing, the blocked list leaves it false.
 */
function openChat(get: Lookup, peerId: string, isReplacing = false): void {
  const accountId = get(AuthStateManager).currentUserId
  if (accountId) get(PrivateMessageRouteBuilder).openChat({ accountId, peerId }, { isReplacing })
}
