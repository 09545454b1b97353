import { randomUUID } from 'node:crypto'
import { Refusal } from '../../frame/refusal.ts'
import type { State } from '../../frame/state.ts'

interface Pair {
  mentorId: string
  studentId: string
  categoryId: string
}

/** The work of one coach with one athlete in one sport; `endedAt` is null while it lasts. */
export interface Relationship extends Pair {
  id: string
  startedAt: number
  endedAt: number | null
}

/** The request of a coach to an athlete, or the other way round, to work together. */
export interface RelationshipRequest extends Pair {
  id: string
  requesterId: string
  receiverId: string
  status: 'Pending' | 'Accepted' | 'Rejected' | 'Cancelled'
  requestedAt: number
  settledAt: number | null
}

export const relationshipsIn = (state: State) => state.table<Relationship>('coaching_relationships')
export const requestsIn = (state: State) => state.table<RelationshipRequest>('relationship_requests')

const isPair = (one: Pair, other: Pair) =>
  one.mentorId === other.mentorId && one.studentId === other.studentId && one.categoryId === other.categoryId

export const activeRelationship = (state: State, pair: Pair): Relationship | undefined =>
  [...relationshipsIn(state).values()].find((one) => one.endedAt === null && isPair(one, pair))

export const isCoached = (state: State, pair: Pair): boolean => activeRelationship(state, pair) !== undefined

/** Returns the id of the athlete's coach in a sport. There is one at most. */
export const currentMentorOf = (state: State, studentId: string, categoryId: string): string | null =>
  [...relationshipsIn(state).values()].find(
    (one) => one.endedAt === null && one.studentId === studentId && one.categoryId === categoryId,
  )?.mentorId ?? null

export const lastRequest = (state: State, pair: Pair): RelationshipRequest | undefined =>
  [...requestsIn(state).values()].filter((one) => isPair(one, pair)).at(-1)

export function beginRelationship(
  state: State,
  { mentorId, studentId, categoryId }: Pair,
  startedAt: number,
) {
  const relationship = { id: randomUUID(), mentorId, studentId, categoryId, startedAt, endedAt: null }
  relationshipsIn(state).set(relationship.id, relationship)
}

/**
 * Returns the id of the athlete whose records are requested. Users may only see their own, and those of athletes whom
 * they coach.
 */
export function athleteFor(
  state: State,
  userId: string,
  { athleteId = userId, categoryId }: { athleteId?: string; categoryId: string },
): string {
  const isAllowed =
    athleteId === userId || isCoached(state, { mentorId: userId, studentId: athleteId, categoryId })
  if (!isAllowed) throw new Refusal('errors.forbidden', 403)
  return athleteId
}
