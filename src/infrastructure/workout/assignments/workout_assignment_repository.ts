import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import { guarded } from '@/core/errors/guarded'
import type { WorkoutAssignment } from '@/domain/workout/assignments/workout_assignment'
import type {
  AssignmentFilter,
  WorkoutAssignmentRepository,
} from '@/domain/workout/assignments/workout_assignment_repository'
import type { StoredAnswers } from '../offline/stored_answers'
import { documentKeys } from '../offline/workout_document_dao'
import type { PreparedAssignments } from './prepared_assignments'
import { readAssignmentDetails, readAssignmentPage } from './workout_assignment_dto'
import type { WorkoutAssignmentRemoteDataSource } from './workout_assignment_remote_data_source'

export function createWorkoutAssignmentRepository(
  remote: WorkoutAssignmentRemoteDataSource,
  answers: StoredAnswers,
  prepared: Pick<PreparedAssignments, 'find'>,
  guard: Guard,
): WorkoutAssignmentRepository {
  const name = 'WorkoutAssignmentRepository'
  const asked = guarded(name, remote, guard)
  const get: WorkoutAssignmentRepository['get'] = (assignmentId) => {
    const ask = () => remote.get(assignmentId)
    const question = [[documentKeys.assignment(assignmentId)], ask, readAssignmentDetails] as const
    return answers.read(`${name}.get`, question, async (assignment) => {
      await asked.closeCreation(assignmentId)
      return assignment
    })
  }

  return {
    ...asked,
    list: (filter, cursor) => {
      const accountId = AccountContext.currentId
      const ask = () => remote.list(filter, cursor)
      const question = [listKeys(filter, cursor, accountId), ask, readAssignmentPage] as const
      return answers.read(`${name}.list`, question, async ({ items, next }) => {
        // A stored list may contain more assignments than requested.
        const wanted = items.filter(
          ({ athleteId, isSelfAssigned }) =>
            (filter.athleteId === null || athleteId === filter.athleteId) &&
            !(filter.excludeSelfAssigned && isSelfAssigned),
        )
        const ready = await prepared.find(accountId, wanted)
        // The stored list can be older than the payment, and the stored assignment newer.
        const statusOf = ({ id, status }: WorkoutAssignment) =>
          status === 'pendingPayment' ? (ready.get(id) ?? status) : status
        return {
          items: wanted.map((item) => ({
            ...item,
            status: statusOf(item),
            offlineReady: ready.has(item.id),
          })),
          next,
        }
      })
    },
    get,
    cancel: async (assignmentId, reason) => {
      const cancelled = await asked.cancel(assignmentId, reason)
      // Stores the assignment as it is now: without a network, the coach sees the stored one.
      if (cancelled.ok) void get(assignmentId)
      return cancelled
    },
  }
}

/** Returns the key of the list, followed by those of wider lists that contain the same assignments. */
export function listKeys(
  filter: AssignmentFilter,
  cursor: string | null,
  accountId: string,
): [string, ...string[]] {
  const key = ({ athleteId, excludeSelfAssigned }: Partial<AssignmentFilter>) =>
    documentKeys.assignments([
      filter.categoryId,
      athleteId,
      filter.includeArchived,
      filter.includeHistory,
      1,
      20,
      cursor,
      filter.status,
      ...(excludeSelfAssigned ? ['excludeSelfAssigned'] : []),
    ])
  const { athleteId } = filter
  return [key(filter), key({ athleteId }), ...(athleteId === accountId ? [key({ athleteId: null })] : [])]
}
