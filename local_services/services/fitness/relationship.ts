import { Refusal } from '../../frame/refusal.ts'
import type { State } from '../../frame/state.ts'

/** One coach and one athlete in one sport, from the request to the end. */
export interface Relationship {
  id: string
  mentorId: string
  studentId: string
  categoryId: string
  startedAt: number
  endedAt: number | null
}

export const relationshipsIn = (state: State) => state.table<Relationship>('coaching_relationships')

export const isCoached = (
  state: State,
  who: Pick<Relationship, 'mentorId' | 'studentId' | 'categoryId'>,
): boolean =>
  [...relationshipsIn(state).values()].some(
    ({ mentorId, studentId, categoryId, endedAt }) =>
      endedAt === null &&
      mentorId === who.mentorId &&
      studentId === who.studentId &&
      categoryId === who.categoryId,
  )

/** Whose records somebody asks for: one's own, or those of an athlete whom one coaches. */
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
