import type { Result } from '@/core/errors/result'

/**
 * - `open`: the request is not finished, or has failed.
 * - `recent`: the stored profile was recent enough.
 * - `fetched`: the service has answered. What it returned is stored, except, for example, if it is invalid or outdated.
 * - `dropped`: nobody wanted the profile any more, before or after the service has answered.
 */
type FetchOutcome = 'open' | 'recent' | 'fetched' | 'dropped'

/** A request for one user's profile, shared by callers who ask for it while it is running. */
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
    /** The `maxAge` of the caller who began the request. */
    readonly maxAge: number,
  ) {}

  join(isInterested: () => boolean): void {
    this.requesters.push(isInterested)
  }

  /** Checked before each step, so that nothing is stored that nobody waits for any more. */
  readonly isWanted = (): boolean => this.requesters.some((isInterested) => isInterested())

  /** Whether the outcome is good enough for a caller who accepts profiles of this age, and may have joined late. */
  serves(maxAge: number): boolean {
    return this.outcome === 'fetched' || (this.outcome === 'recent' && maxAge >= this.maxAge)
  }

  complete(result: Result<void>): void {
    this.answer(result)
  }
}
