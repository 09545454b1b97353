import { isTrue, type JsonReader, list, object } from '@/core/json/json_reader'
import type { Page } from '@/core/json/page'

/** Reads a page of items with amounts. One unreadable item makes it fail, because no amount may be missing. */
export const financePage = <Item>(read: JsonReader<Item>, number: number): JsonReader<Page<Item, number>> =>
  object((field) => ({
    items: field('items', list(read)),
    next: field('hasNextPage', isTrue) ? number + 1 : null,
  }))
