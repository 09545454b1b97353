import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import { guarded } from '@/core/errors/guarded'
import { type JsonRecord, looseList, objectInEitherCase, record, text } from '@/core/json/json_reader'
import { isPast, type WorkoutAssignment } from '@/domain/workout/assignments/workout_assignment'
import type {
  AssignmentFilter,
  WorkoutAssignmentRepository,
} from '@/domain/workout/assignments/workout_assignment_repository'
import type { StoredAnswers } from '../offline/stored_answers'
import { documentKeys, type StoredDocument } from '../offline/workout_document_dao'
import type { PreparedAssignments } from './prepared_assignments'
import { assignmentStatus, readAssignmentDetails, readAssignmentPage } from './workout_assignment_dto'
import type { WorkoutAssignmentRemoteDataSource } from './workout_assignment_remote_data_source'

export function createWorkoutAssignmentRepository(
  remote: WorkoutAssignmentRemoteDataSource,
  answers: StoredAnswers,
  prepared: Pick<PreparedAssignments, 'find'>,
  guard: Guard,
): WorkoutAssignmentRepository {
  const name = 'WorkoutAssignmentRepository'
  const asked = guarded(name, remote, guard)
  /** Stores a change that the service has accepted, because without a network, users see the stored answers. */
  const amend = async (assignmentId: string, changes: JsonRecord) => {
    await answers.amend(documentKeys.assignment(assignmentId), (found) =>
      found.map(({ key, value }) => ({ key, value: { ...value, ...changes } })),
    )
    await answers.amend(documentKeys.assignmentLists, (lists) => amendLists(lists, assignmentId, changes))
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
    get: (assignmentId) => {
      const ask = () => remote.get(assignmentId)
      const question = [[documentKeys.assignment(assignmentId)], ask, readAssignmentDetails] as const
      return answers.read(`${name}.get`, question, async (assignment) => {
        await asked.closeCreation(assignmentId)
        return assignment
      })
    },
    cancel: async (assignmentId, reason) => {
      const cancelled = await asked.cancel(assignmentId, reason)
      if (cancelled.ok) await amend(assignmentId, { status: cancelled.value, cancellationReason: reason })
      return cancelled
    },
    setArchived: async (assignmentId, isArchived) => {
      const changed = await asked.setArchived(assignmentId, isArchived)
      if (changed.ok) await amend(assignmentId, { isArchived })
      return changed
    },
  }
}

const readItems = objectInEitherCase((field) => field('items', looseList(record), []))
const readId = objectInEitherCase((field) => field('id', text, null))
const readStatus = objectInEitherCase((field) => field('status', assignmentStatus, 'unknown'))

/**
 * Puts the changed assignment first in all lists of its sport, because the change can move it from one list to another.
 * Pages leave out what they should not show.
 */
function amendLists(
  lists: readonly StoredDocument[],
  assignmentId: string,
  changes: JsonRecord,
): readonly StoredDocument[] {
  const itemsOf = ({ value }: StoredDocument) => readItems(value)
  const isIt = (item: JsonRecord) => readId(item) === assignmentId
  const hasEnded = (item: JsonRecord) => isIt(item) && isPast(readStatus(item))
  const findHolder = (matches: (item: JsonRecord) => boolean) =>
    lists.find((list) => itemsOf(list).some(matches))
  // Some lists can be older than others, but an assignment that has ended never becomes a current one again.
  const holder = findHolder(hasEnded) ?? findHolder(isIt)
  if (!holder) return []
  const changed = { ...itemsOf(holder).find(isIt), ...changes }
  const sport = holder.key.slice(0, holder.key.indexOf(','))
  return lists
    .filter(({ key }) => key.startsWith(sport))
    .map((list) => ({
      key: list.key,
      value: { ...list.value, items: [changed, ...itemsOf(list).filter((one) => !isIt(one))] },
    }))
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
