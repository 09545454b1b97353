import { BehaviorSubject, filter, firstValueFrom, map, type Observable, race, timer } from 'rxjs'
import type { Preferences } from '@/platform/preferences/preferences'

const knownKey = (userId: string) => `account_was_ready_${userId}`

/** Tells when pages may be opened for an account: once it has passed the start-up checks (`AppStartupGate`). */
export class AccountNavigationReadiness {
  private readonly state = new BehaviorSubject<{ userId: string | null; isReady: boolean }>({
    userId: null,
    isReady: false,
  })

  /** Emits the id of the account on screen once it is ready, and null before. Begins with the present value. */
  readonly ready$: Observable<string | null> = this.state.pipe(
    map(({ userId, isReady }) => (isReady ? userId : null)),
  )

  constructor(private readonly preferences: Preferences) {}

  /** Whether the account has ever passed the start-up checks on this device. */
  isKnown(userId: string): boolean {
    return this.preferences.getBoolean(knownKey(userId)) === true
  }

  /** Called with the account that is on screen now. Returns false if that is still the same one. */
  begin(userId: string | null): boolean {
    if (userId === this.state.value.userId) return false
    this.state.next({ userId, isReady: false })
    return true
  }

  startupReady(userId: string): void {
    if (userId === this.state.value.userId) this.state.next({ userId, isReady: true })
    if (!this.isKnown(userId)) void this.preferences.set(knownKey(userId), true)
  }

  /** Resolves with true once the account is ready; false if another one is or comes on screen, or after 30 seconds. */
  wait(userId: string): Promise<boolean> {
    const answer = this.state.pipe(
      filter((now) => now.userId !== userId || now.isReady),
      map((now) => now.userId === userId),
    )
    return firstValueFrom(race(answer, timer(30_000).pipe(map(() => false))))
  }
}
