import { isTrue, type JsonReader, list, object } from '@/core/json/json_reader'
import type { Page } from '@/core/json/page'

/** A page of the money services, refused as a whole when one of its items cannot be read: amounts may not go missing. */
export const financePage = <Item>(read: JsonReader<Item>, number: number): JsonReader<Page<Item, number>> =>
  object((field) => ({
    items: field('items', list(read)),
    next: field('hasNextPage', isTrue) ? number + 1 : null,
  }))
