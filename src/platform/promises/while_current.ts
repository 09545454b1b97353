/** Work was overtaken: its account has left, say, or a newer try has begun. Nobody needs to hear of it. */
export class ObsoleteWorkException extends Error {
  override readonly name = 'ObsoleteWorkException'
}

/**
 * Asks after each wait of a piece of work whether its question still stands, and ends the work when it does not:
 *
 *     const still = whileCurrent(() => run === this.run)
 *     const token = await still(this.tokens.read())
 *     await still(this.connect(token))
 *
 * An error that comes too late is as obsolete as an answer. Guards drop the exception without a report.
 */
export function whileCurrent(isCurrent: () => boolean): <T>(answer: T | Promise<T>) => Promise<T> {
  return async (answer) => {
    try {
      return await answer
    } finally {
      assertCurrent(isCurrent)
    }
  }
}

function assertCurrent(isCurrent: () => boolean): void {
  if (!isCurrent()) throw new ObsoleteWorkException()
}
