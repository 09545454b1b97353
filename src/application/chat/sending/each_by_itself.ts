import { ObsoleteWorkException } from '@/platform/promises/while_current'

/**
 * Does the work for each item. An error is reported and does not stop the others, unless it is an
 * `ObsoleteWorkException`. Returns whether all succeeded.
 */
export async function eachByItself<Item>(
  items: Iterable<Item>,
  work: (item: Item) => Promise<unknown>,
  report: (error: unknown) => void,
): Promise<boolean> {
  let isDone = true
  for (const item of items) {
    try {
      await work(item)
    } catch (error) {
      if (error instanceof ObsoleteWorkException) throw error
      report(error)
      isDone = false
    }
  }
  return isDone
}
