import { defer, map, merge, type Observable, shareReplay, takeUntil, tap } from 'rxjs'
import { valueOr } from '@/core/errors/result'
import type { UserProfile } from '@/domain/profile/user_profile'
import type { UserProfileRepository } from '@/domain/profile/user_profile_repository'

/**
 * The stored profiles that views show. Each is read once for views that show it together, and is there at once on the
 * next screen.
 */
export class ObservedProfiles {
  private readonly lastSeen = new Map<string, UserProfile | null>()
  private readonly observed = new Map<string, Observable<UserProfile | null>>()

  constructor(private readonly profiles: Pick<UserProfileRepository, 'getLocal' | 'watchProfile'>) {}

  /** Returns the profile that views showed last: null if none was found, undefined if no view has shown it yet. */
  get(userId: string): UserProfile | null | undefined {
    return this.lastSeen.get(userId)
  }

  /** Emits the stored profile, and then each change. */
  watch(userId: string): Observable<UserProfile | null> {
    const known = this.observed.get(userId)
    if (known) return known
    const changes = this.profiles.watchProfile(userId)
    const stored = defer(() => this.profiles.getLocal(userId)).pipe(
      map((result) => valueOr(result, this.lastSeen.get(userId) ?? null)),
      // A change that comes during the reading is newer than what is read.
      takeUntil(changes),
    )
    const observed = merge(changes, stored).pipe(
      tap((profile) => this.lastSeen.set(userId, profile)),
      shareReplay({ bufferSize: 1, refCount: true }),
    )
    this.observed.set(userId, observed)
    return observed
  }
}
