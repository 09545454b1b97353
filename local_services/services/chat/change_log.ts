import { placeAfter } from './time_id.ts'

/** Clients ask for twenty pages at most, so no more changes are kept. */
const pageSize = 500
const changesKept = 20 * pageSize

/** Adds a change to a log, which is sorted by time. Returning devices ask for the changes after the last known one. */
export const keepChange = <T>(log: readonly T[], change: T): T[] => [...log, change].slice(-changesKept)

export const describeChange = <T extends { id: string }>({ id, ...change }: T) => ({ eventId: id, ...change })

export function pageOf<T extends { id: string }>(
  all: T[],
  { afterEventId, continuation }: { afterEventId?: string; continuation?: string },
) {
  const start = placeAfter(all, continuation ?? afterEventId)
  const events = all.slice(start, start + pageSize)
  const hasMore = start + events.length < all.length
  return { events: events.map(describeChange), hasMore, ...(hasMore && { nextEventId: events.at(-1)?.id }) }
}
