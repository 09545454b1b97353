import type { Result } from '@/core/errors/result'

/**
 * - `recent`: the stored profile was recent enough.
 * - `fetched`: the service was asked, and its answer is stored if it had one.
 * - `dropped`: nobody was interested when its turn came.
 */
type FetchOutcome = 'open' | 'recent' | 'fetched' | 'dropped'

/** One user's profile on its way from a service, for everybody who has asked for it meanwhile. */
export class ProfileFetch {
  private readonly requesters: (() => boolean)[] = []
  private answer: (result: Result<void>) => void = () => {}
  readonly result = new Promise<Result<void>>((resolve) => {
    this.answer = resolve
  })
  outcome: FetchOutcome = 'open'

  constructor(
    readonly key: string,
    readonly userId: string,
    /** That of the request that began it. */
    readonly maxAge: number,
  ) {}

  join(isInterested: () => boolean): void {
    this.requesters.push(isInterested)
  }

  /** Asked before each step: what nobody waits for any more is not written. */
  readonly isWanted = (): boolean => this.requesters.some((isInterested) => isInterested())

  /** Whether the outcome will do for a request that takes profiles of that age, which may have joined late. */
  serves(maxAge: number): boolean {
    return this.outcome === 'fetched' || (this.outcome === 'recent' && maxAge >= this.maxAge)
  }

  complete(result: Result<void>): void {
    this.answer(result)
  }
}
