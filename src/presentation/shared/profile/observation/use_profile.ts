import { useMemo } from 'react'
import type { UserProfile } from '@/domain/profile/user_profile'
import { useService } from '@/platform/service_locator/use_service'
import { useLatest } from '@/platform/streams/use_latest'
import { ObservedProfiles } from './observed_profiles'

interface ObservedProfile {
  /** Null while it is loading, and if it is not stored on this device. */
  profile: UserProfile | null
  isLoading: boolean
}

/** Returns the stored profile of a user, and renders the view again when it changes. */
export function useProfile(userId: string): ObservedProfile {
  const profiles = useService(ObservedProfiles)
  const changes = useMemo(() => profiles.watch(userId), [profiles, userId])
  const profile = useLatest(changes, () => profiles.get(userId))
  return { profile: profile ?? null, isLoading: profile === undefined }
}
