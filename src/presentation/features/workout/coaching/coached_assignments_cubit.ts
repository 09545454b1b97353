import { mapResult } from '@/core/errors/result'
import {
  isPast,
  type StatusGroup,
  type WorkoutAssignment,
  type WorkoutAssignmentStatus,
} from '@/domain/workout/assignments/workout_assignment'
import type { WorkoutAssignmentRepository } from '@/domain/workout/assignments/workout_assignment_repository'
import { PagedCubit } from '@/presentation/shared/lists/paged_cubit'

export interface CoachedQuestion {
  readonly group: StatusGroup
  /** One status of the group; null for all of them. */
  readonly status: WorkoutAssignmentStatus | null
  /** Null for all athletes. */
  readonly athleteId: string | null
}

interface CoachedAssignmentsOf {
  readonly accountId: string
  readonly categoryId: string
  readonly athleteId?: string
  /** The filter with which the list begins. */
  readonly status?: WorkoutAssignmentStatus
  readonly assignments: Pick<WorkoutAssignmentRepository, 'list'>
}

/**
 * The programs that a coach has assigned in a sport, without archived ones and those that athletes have assigned to
 * themselves.
 */
export class CoachedAssignmentsCubit extends PagedCubit<WorkoutAssignment, CoachedQuestion> {
  constructor({ accountId, categoryId, athleteId = '', status, assignments }: CoachedAssignmentsOf) {
    super({
      query: {
        group: status && isPast(status) ? 'past' : 'current',
        status: status ?? null,
        athleteId: athleteId || null,
      },
      keyOf: ({ id }) => id,
      fetch: async (question, cursor) => {
        const filter = {
          categoryId,
          athleteId: question.athleteId,
          status: question.status,
          includeArchived: false,
          includeHistory: question.group === 'past',
          excludeSelfAssigned: true,
        }
        const page = await assignments.list(filter, cursor)
        // The service also returns programs of the other group, and those that the coach was given by a coach of their
        // own.
        const isShown = ({ athleteId, status }: WorkoutAssignment) =>
          athleteId !== accountId &&
          isPast(status) === (question.group === 'past') &&
          (question.status === null || status === question.status)
        return mapResult(page, ({ items, next }) => ({
          items: items.filter(isShown),
          next,
        }))
      },
    })
  }
}
