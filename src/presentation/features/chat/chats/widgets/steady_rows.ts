import type { ChatViewModel } from '../models/chat_view_model'

type Rows = readonly ChatViewModel[]

/** The order in which rows are shown, and the order that the user could last aim at. Times are in milliseconds. */
export interface Standing {
  readonly rows: Rows
  /** When this order became visible; infinite until it is. */
  readonly seenAt: number
  /**
   * The latest earlier order that the user had time to aim at; null if there is none, or if the rows moved while
   * hidden.
   */
  readonly aimedAt: Rows | null
  /** Until this time rows in sight are not reordered, unless a chat is deleted. */
  readonly restUntil: number
}

/**
 * What the user does with the list. It is reordered only while the user is `atTop`, or `elsewhere`, where the list is
 * out of sight.
 */
export type Attention = 'elsewhere' | 'atTop' | 'furtherDown' | 'touching'

/** Milliseconds that people need to aim at something that has appeared. */
const reaction = 200
/** The shortest time between two reorderings that the user sees, in milliseconds. */
const calm = 2_000

/** Returns the standing of a new list. Its order may be outdated, so the first reordering need not wait. */
export const firstStanding = (rows: Rows): Standing => ({
  rows,
  seenAt: Number.POSITIVE_INFINITY,
  aimedAt: null,
  restUntil: 0,
})

/**
 * Returns the next standing; the same object if nothing changes. Rows are moved rarely, all at once, and never under a
 * finger.
 */
export function settle(standing: Standing, chats: Rows, attention: Attention, now: number): Standing {
  const rows = inPlace(standing.rows, chats)
  const next = wishedRows(rows, chats, attention)
  // Deleted chats do not wait for `restUntil`.
  const isResting = attention === 'atTop' && next.length === rows.length && now < standing.restUntil
  if (isResting || isSameOrder(rows, next)) {
    // Chats that have just been loaded keep their places from now on, too.
    return rows.length > standing.rows.length ? { ...standing, rows } : standing
  }
  const aimedAt = attention === 'elsewhere' ? null : hasBeenAimedAt(standing, now) ? rows : standing.aimedAt
  return { rows: next, seenAt: Number.POSITIVE_INFINITY, aimedAt, restUntil: now + calm }
}

/** The order of rows that the user saw when aiming this touch; null if it is the order shown now, or is not known. */
export const meantOrder = (standing: Standing, touchedAt: number): Rows | null =>
  hasBeenAimedAt(standing, touchedAt) ? null : standing.aimedAt

const hasBeenAimedAt = ({ seenAt }: Standing, now: number): boolean => now >= seenAt + reaction

function wishedRows(rows: Rows, chats: Rows, attention: Attention): Rows {
  if (attention === 'touching') return rows
  if (attention !== 'furtherDown') return chats
  const there = new Set(chats)
  return rows.filter((row) => there.has(row))
}

/** Returns the current chats in their old order, and new ones at the end. Deleted chats keep their places for now. */
export function inPlace(standing: Rows, chats: Rows): Rows {
  const now = new Map(chats.map((chat) => [chat.peerId, chat]))
  const kept = standing.map((chat) => now.get(chat.peerId) ?? chat)
  for (const { peerId } of standing) now.delete(peerId)
  return [...kept, ...now.values()]
}

const isSameOrder = (a: Rows, b: Rows) =>
  a.length === b.length && a.every(({ peerId }, index) => peerId === b[index]?.peerId)
