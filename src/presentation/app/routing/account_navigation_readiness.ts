import { BehaviorSubject, filter, firstValueFrom, map, race, take, timer } from 'rxjs'

interface Readiness {
  userId: string | null
  routesReady: boolean
  startupReady: boolean
}

/**
 * Tells when pages may be opened for an account: once the previous account's pages are gone and the start-up
 * gate has let the account through.
 */
export class AccountNavigationReadiness {
  private readonly state = new BehaviorSubject<Readiness>({
    userId: null,
    routesReady: false,
    startupReady: false,
  })
  private disposed = false

  begin(userId: string | null): void {
    if (userId !== this.state.value.userId)
      this.state.next({ userId, routesReady: false, startupReady: false })
  }

  routesReady(userId: string | null): void {
    if (userId === this.state.value.userId) this.state.next({ ...this.state.value, routesReady: true })
  }

  startupReady(userId: string): void {
    if (userId === this.state.value.userId) this.state.next({ ...this.state.value, startupReady: true })
  }

  /** True once both are ready; false when another account comes, the application ends or 30 s pass. */
  wait(userId: string): Promise<boolean> {
    if (this.disposed) return Promise.resolve(false)
    const answer = this.state.pipe(
      filter((now) => now.userId !== userId || (now.routesReady && now.startupReady)),
      map((now) => now.userId === userId),
    )
    const late = timer(30_000).pipe(map(() => false))
    return firstValueFrom(race(answer, late).pipe(take(1)), { defaultValue: false })
  }

  dispose(): void {
    this.disposed = true
    this.state.complete()
  }
}
