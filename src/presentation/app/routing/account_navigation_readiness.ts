import { BehaviorSubject, filter, firstValueFrom, map, type Observable, race, timer } from 'rxjs'
import type { Preferences } from '@/platform/preferences/preferences'

const knownKey = (userId: string) => `account_was_ready_${userId}`

/** Tells when pages may be opened for an account: once the start-up gate has let it through. */
export class AccountNavigationReadiness {
  private readonly state = new BehaviorSubject<{ userId: string | null; isReady: boolean }>({
    userId: null,
    isReady: false,
  })

  /** Each account from the moment when it is ready, beginning with the present one. Null while none is. */
  readonly ready$: Observable<string | null> = this.state.pipe(
    map(({ userId, isReady }) => (isReady ? userId : null)),
  )

  constructor(private readonly preferences: Preferences) {}

  /** Whether the gate has ever let the account through on this device. */
  isKnown(userId: string): boolean {
    return this.preferences.getBoolean(knownKey(userId)) === true
  }

  /** False when the account was on screen already. */
  begin(userId: string | null): boolean {
    if (userId === this.state.value.userId) return false
    this.state.next({ userId, isReady: false })
    return true
  }

  startupReady(userId: string): void {
    if (userId === this.state.value.userId) this.state.next({ userId, isReady: true })
    if (!this.isKnown(userId)) void this.preferences.set(knownKey(userId), true)
  }

  /** True once the account is ready; false when another one is or comes on screen, or 30 s pass. */
  wait(userId: string): Promise<boolean> {
    const answer = this.state.pipe(
      filter((now) => now.userId !== userId || now.isReady),
      map((now) => now.userId === userId),
    )
    return firstValueFrom(race(answer, timer(30_000).pipe(map(() => false))))
  }
}
