import { useMemo } from 'react'
import type { UserProfile } from '@/domain/profile/user_profile'
import { useService } from '@/platform/service_locator/use_service'
import { useLatest } from '@/platform/streams/use_latest'
import { ObservedProfiles } from './observed_profiles'

interface ObservedProfile {
  /** Null while it loads, and for a user who is not known here. */
  profile: UserProfile | null
  isLoading: boolean
}

/** The user's profile as it is stored, also when it changes. */
export function useProfile(userId: string): ObservedProfile {
  const profiles = useService(ObservedProfiles)
  const changes = useMemo(() => profiles.watch(userId), [profiles, userId])
  const profile = useLatest(changes, () => profiles.get(userId))
  return { profile: profile ?? null, isLoading: profile === undefined }
}
