import { useClose } from '@/platform/navigation/navigator_view'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { useLoadInFront } from '@/presentation/shared/lists/use_load_in_front'
import { useRechecks } from '@/presentation/shared/lists/use_rechecks'
import { useNotices } from '@/presentation/shared/notices/use_notices'
import { useFreshUserState } from '@/presentation/shared/presence/use_fresh_user_state'
import type { BlockedUsersCubit } from '@/presentation/shared/profile/blocked_users_cubit'
import type { ProfileMediaCubit } from '../media/profile_media_cubit'
import { type OwnProfile, OwnProfileView } from './own_profile_view'
import { PeerProfileView } from './peer_profile_view'
import { ProfileEmptyView } from './profile_empty_view'
import { ProfileSkeleton } from './profile_skeleton'
import { ProfileUnavailableView } from './profile_unavailable_view'
import type { UserProfileCubit } from './user_profile_cubit'

interface UserProfilePageProps {
  userId: string
  /** Null for the profile of somebody else. */
  own: OwnProfile | null
  /** The page was opened from the chat with this user. */
  isFromChat: boolean
  createCubit: () => UserProfileCubit
  createMedia: () => ProfileMediaCubit
  createBlocks: () => BlockedUsersCubit
  openChat: () => void
  openReport: () => void
}

/** The profile of the account's own user, or of another one. */
export function UserProfilePage({
  userId,
  own,
  isFromChat,
  createCubit,
  createMedia,
  createBlocks,
  openChat,
  openReport,
}: UserProfilePageProps) {
  const close = useClose()
  const cubit = useOwned(createCubit)
  const blocks = useOwned(createBlocks)
  const { profile, isLoading, isChangeOpen } = useCubitState(cubit)
  const state = useFreshUserState(userId)
  useNotices(cubit)
  // After blocking or unblocking, the user returns to the chat, which shows the change.
  useNotices(blocks, ({ type }) => type === 'success' && isFromChat && close())
  useLoadInFront(cubit.load)
  useRechecks(isChangeOpen ? cubit.refresh : null, { every: 5000, most: 12 })

  const isBlocked = state?.iBlockedPeer === true
  const toggleBlock = () => blocks.setBlocked(userId, !isBlocked)
  if (state?.hasBlockedMe) return <ProfileUnavailableView isBlocked={isBlocked} onToggleBlock={toggleBlock} />
  if (!profile) {
    return isLoading ? (
      <ProfileSkeleton />
    ) : (
      <ProfileEmptyView onOpenInformation={own?.openInformation} onRetry={() => cubit.refresh()} />
    )
  }
  return own ? (
    <OwnProfileView cubit={cubit} createMedia={createMedia} profile={profile} own={own} />
  ) : (
    <PeerProfileView
      cubit={cubit}
      createMedia={createMedia}
      profile={profile}
      isBlocked={isBlocked}
      onToggleBlock={toggleBlock}
      onOpenChat={openChat}
      onReport={openReport}
    />
  )
}
