/*
 * Feeds one user's profile into React state from two sources, a subscription and a local read, and
 * draws an avatar from it.
 */
import { Avatar } from '@mui/material'
import { useEffect, useState } from 'react'
import type { UserProfile } from '@/domain/entities/profile/user_profile'
import { UserProfileRepository } from '@/domain/repositories/user_profile_repository'
import { useService } from '@/platform/service_locator/use_service'

export function useProfile(userId: string): { profile: UserProfile | null; isLoading: boolean } {
  const profiles = useService(UserProfileRepository)
  // `isLoading` tells a profile that is not known yet from one that is missing, as both are null.
  const [state, setState] = useState<{ profile: UserProfile | null; isLoading: boolean }>({
    profile: null,
    isLoading: true,
  })
  useEffect(() => {
    const subscription = profiles
      .watchProfile(userId)
      .subscribe((profile) => setState({ profile, isLoading: false }))
    // A failed read also ends the loading, with a null profile.
    void profiles
      .getLocal(userId)
      .then((profile) => setState({ profile: profile.ok ? profile.value : null, isLoading: false }))
    return () => subscription.unsubscribe()
  }, [profiles, userId])
  return state
}

export function AvatarView({ userId, size }: { accountId: string; userId: string; size: number }) {
  // Without a profile, `Avatar` gets no child and shows its own fallback.
  const { profile } = useProfile(userId)
  return <Avatar sx={{ width: size, height: size }}>{profile?.name.charAt(0)}</Avatar>
}
