import { oneOf, optional, text } from '../../frame/fields.ts'

/** The query of a list that goes on behind a cursor. */
export const behindCursor = { pageSize: oneOf('20'), cursor: optional(text) }

interface Page<T> {
  items: T[]
  nextCursor: string | null
  hasMore: boolean
}

/**
 * The entries behind the cursor. It names the entry that was given last and, in case that is gone, its place:
 * what is added or deleted meanwhile makes nobody miss an entry.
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
