import { filledText, isTrue, type JsonReader, objectInEitherCase, readable } from './json_reader'

/** One page of a paginated list. */
export interface Page<Item, Cursor = string> {
  readonly items: readonly Item[]
  /** The cursor of the next page; null on the last one. */
  readonly next: Cursor | null
}

/** Reads a page. Another one follows if the answer contains a cursor, and `hasMore` is true or missing. */
export function page<Item>(read: JsonReader<Item>): JsonReader<Page<Item>> {
  return objectInEitherCase((field) => {
    const next = field('nextCursor', filledText, null)
    return { items: field('items', readable(read), []), next: field('hasMore', isTrue, true) ? next : null }
  })
}

/** For lists whose pages are numbered from 1. `number` is the number of this page. */
export function numberedPage<Item>(read: JsonReader<Item>, number: number): JsonReader<Page<Item, number>> {
  return objectInEitherCase((field) => ({
    items: field('items', readable(read), []),
    next: field('hasMore', isTrue) ? number + 1 : null,
  }))
}
