import { useEffect, useState } from 'react'
import { defer, map, merge, takeUntil } from 'rxjs'
import { valueOr } from '@/core/errors/result'
import type { UserProfile } from '@/domain/entities/profile/user_profile'
import { UserProfileRepository } from '@/domain/repositories/user_profile_repository'
import { useService } from '@/platform/service_locator/use_service'

interface ObservedProfile {
  /** Null while it loads, and for a user who is not known here. */
  profile: UserProfile | null
  isLoading: boolean
}

/** The user's profile as it is stored, also when it changes. */
export function useProfile(userId: string): ObservedProfile {
  const profiles = useService(UserProfileRepository)
  const [observed, setObserved] = useState<{ userId: string; profile: UserProfile | null }>()
  useEffect(() => {
    const changes = profiles.watchProfile(userId)
    const stored = defer(() => profiles.getLocal(userId)).pipe(
      map((result) => valueOr(result, null)),
      // What has been read may be older than a change that came meanwhile.
      takeUntil(changes),
    )
    const subscription = merge(changes, stored).subscribe((profile) => setObserved({ userId, profile }))
    return () => subscription.unsubscribe()
  }, [profiles, userId])
  // A view that now stands for another user must not show the one before.
  if (observed?.userId !== userId) return { profile: null, isLoading: true }
  return { profile: observed.profile, isLoading: false }
}
