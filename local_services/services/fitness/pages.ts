import { oneOf, optional, text } from '../../frame/fields.ts'

/** The query parameters of a list that is loaded with a cursor. */
export const behindCursor = { pageSize: oneOf('20'), cursor: optional(text) }

interface Page<T> {
  items: T[]
  nextCursor: string | null
  hasMore: boolean
}

/**
 * Returns the entries after the cursor. The cursor contains the id of the last entry that the client got. So no entry
 * is missed if others are added or deleted in the meantime. If that entry is deleted itself, its former position
 * counts, and the entry after it can be missed.
 */
export function pageBehind<T extends { id: string }>(all: T[], cursor = '0/', size = 20): Page<T> {
  const [place = '0', lastId] = cursor.split('/')
  const last = all.findIndex(({ id }) => id === lastId)
  const start = last === -1 ? Number(place) : last + 1
  const items = all.slice(start, start + size)
  const hasMore = start + size < all.length
  return { items, hasMore, nextCursor: hasMore ? `${start + size}/${items.at(-1)?.id}` : null }
}

export const numberedPage = <T>(all: T[], page: number, size: number): T[] =>
  all.slice((page - 1) * size, page * size)
