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
  /** Of the group; null for all of it. */
  readonly status: WorkoutAssignmentStatus | null
  /** Null for all athletes. */
  readonly athleteId: string | null
}

interface CoachedAssignmentsOf {
  readonly categoryId: string
  readonly athleteId?: string
  /** To begin with. */
  readonly status?: WorkoutAssignmentStatus
  readonly assignments: Pick<WorkoutAssignmentRepository, 'list'>
}

/** What a coach has assigned in a sport, without what athletes gave themselves. */
export class CoachedAssignmentsCubit extends PagedCubit<WorkoutAssignment, CoachedQuestion> {
  constructor({ categoryId, athleteId = '', status, assignments }: CoachedAssignmentsOf) {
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
        // The service tells of what is over together with the rest.
        return mapResult(page, ({ items, next }) => ({
          items: items.filter((one) => isPast(one.status) === (question.group === 'past')),
          next,
        }))
      },
    })
  }
}
