import { filledText, isTrue, type JsonReader, objectInEitherCase, readable } from './json_reader'

/** One page of a list that a service gives piece by piece. */
export interface Page<Item, Cursor = string> {
  readonly items: readonly Item[]
  /** Where the next page begins; null on the last one. */
  readonly next: Cursor | null
}

/** "More" without a cursor is the end, and a cursor alone means more. */
export function page<Item>(read: JsonReader<Item>): JsonReader<Page<Item>> {
  return objectInEitherCase((field) => {
    const next = field('nextCursor', filledText, null)
    return { items: field('items', readable(read), []), next: field('hasMore', isTrue, true) ? next : null }
  })
}

/** For lists whose pages are numbered from 1. */
export function numberedPage<Item>(read: JsonReader<Item>, number: number): JsonReader<Page<Item, number>> {
  return objectInEitherCase((field) => ({
    items: field('items', readable(read), []),
    next: field('hasMore', isTrue) ? number + 1 : null,
  }))
}
