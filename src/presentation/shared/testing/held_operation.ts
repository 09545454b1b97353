import type { Result } from '@/core/errors/result'

/** An operation whose calls wait until the test answers them, the oldest first. */
export class HeldOperation<P, T> {
  readonly calls: P[] = []
  private readonly waiting: ((result: Result<T>) => void)[] = []

  readonly call = (params: P): Promise<Result<T>> => {
    this.calls.push(params)
    return new Promise((answer) => this.waiting.push(answer))
  }

  /** Answers the oldest call, and lets the code that waits for the answer go on. */
  async answer(result: Result<T>): Promise<void> {
    this.waiting.shift()?.(result)
    await new Promise((resolve) => setTimeout(resolve))
  }
}
