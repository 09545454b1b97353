import type { ChatViewModel } from '../models/chat_view_model'

type Rows = readonly ChatViewModel[]

/** How rows stand whose order changes by itself, and what people have made of it. Times are in milliseconds. */
export interface Standing {
  readonly rows: Rows
  /** Since when they can be seen like this; infinite until then. */
  readonly seenAt: number
  /** The order before, or an earlier one, if people had the time to aim at it. */
  readonly aimedAt: Rows | null
  /** Until then they stand still. */
  readonly restUntil: number
}

/** What the user does with the list: only who looks at its beginning sees what comes first. */
export type Attention = 'elsewhere' | 'atTop' | 'furtherDown' | 'touching'

/** So long people need to aim at what they see. */
const reaction = 200
/** So long rows stand still at least before they move again. */
const calm = 2_000

/** The first order may be an old one, so it gives way at once. */
export const firstStanding = (rows: Rows): Standing => ({
  rows,
  seenAt: Number.POSITIVE_INFINITY,
  aimedAt: null,
  restUntil: 0,
})

/** Where the rows belong; the same object while they stay. They move seldom and all at once, never under a finger. */
export function settle(standing: Standing, chats: Rows, attention: Attention, now: number): Standing {
  const rows = inPlace(standing.rows, chats)
  const next = wishedRows(rows, chats, attention)
  // What was deleted goes at once.
  const isResting = attention === 'atTop' && next.length === rows.length && now < standing.restUntil
  if (isResting || isSameOrder(rows, next)) {
    // Those that have just been read keep their places from now on, too.
    return rows.length > standing.rows.length ? { ...standing, rows } : standing
  }
  const aimedAt = attention === 'elsewhere' ? null : hasBeenAimedAt(standing, now) ? rows : standing.aimedAt
  return { rows: next, seenAt: Number.POSITIVE_INFINITY, aimedAt, restUntil: now + calm }
}

/** The order that is meant with a touch at this time; null for the one that stands there. */
export const meantOrder = (standing: Standing, touchedAt: number): Rows | null =>
  hasBeenAimedAt(standing, touchedAt) ? null : standing.aimedAt

const hasBeenAimedAt = ({ seenAt }: Standing, now: number): boolean => now >= seenAt + reaction

function wishedRows(rows: Rows, chats: Rows, attention: Attention): Rows {
  if (attention === 'touching') return rows
  if (attention !== 'furtherDown') return chats
  const there = new Set(chats)
  return rows.filter((row) => there.has(row))
}

/** The chats as they are now, each where it stood; others at the end. Those that are gone keep their place for now. */
export function inPlace(standing: Rows, chats: Rows): Rows {
  const now = new Map(chats.map((chat) => [chat.peerId, chat]))
  const kept = standing.map((chat) => now.get(chat.peerId) ?? chat)
  for (const { peerId } of standing) now.delete(peerId)
  return [...kept, ...now.values()]
}

const isSameOrder = (a: Rows, b: Rows) =>
  a.length === b.length && a.every(({ peerId }, index) => peerId === b[index]?.peerId)
