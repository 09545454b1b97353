/*
 * Builds the profile page of a user and the page with blocked users. Both receive a factory for
 * their cubit, which passes the lookup on to the shared helpers in `profile_holders`.
 */
import type { ReactNode } from 'react'
import { AuthStateManager } from '@/application/abstractions/auth_state_manager'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { PrivateMessageRouteBuilder } from '@/presentation/features/private_message/routing/private_message_route_builder'
import { BlockedUsersPage } from '@/presentation/features/profile/blocked_users/blocked_users_page'
import type { ProfileRoute } from '@/presentation/features/profile/routing/user_profile_route_builder'
import { UserProfilePage } from '@/presentation/features/profile/user_profile/user_profile_page'
import { createBlockedUsersCubit, createUserProfileCubit } from './profile_holders'

export function buildProfile(get: Lookup, { userId }: ProfileRoute): ReactNode {
  return <UserProfilePage userId={userId} createCubit={() => createUserProfileCubit(get, userId)} />
}

export function buildBlockedUsers(get: Lookup): ReactNode {
  const openChat = (peerId: string) => {
    // The chat needs both sides: the signed-in account, read at the moment of the call, and the
    // peer. If nobody is signed in, no chat is opened.
    const accountId = get(AuthStateManager).currentUserId
    if (accountId) get(PrivateMessageRouteBuilder).openChat({ accountId, peerId })
  }
  return <BlockedUsersPage createCubit={() => createBlockedUsersCubit(get)} openChat={openChat} />
}
