import { ObsoleteWorkException } from '@/platform/promises/while_current'

/** One for which the work fails keeps no other waiting. Answers whether all went well. */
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
