/**
 * Ends work whose result nobody wants any more: the user has switched to another account, for example, or a newer
 * attempt has begun. Not reported as an error.
 */
export class ObsoleteWorkException extends Error {
  override readonly name = 'ObsoleteWorkException'
}

/**
 * Returns a function that awaits a promise for a piece of work, and throws an `ObsoleteWorkException` if the work is
 * not wanted any more:
 *
 *     const still = whileCurrent(() => run === this.run)
 *     const token = await still(this.tokens.read())
 *     await still(this.connect(token))
 *
 * If the promise rejects after that, the exception replaces its error. Guards do not report the exception.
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
