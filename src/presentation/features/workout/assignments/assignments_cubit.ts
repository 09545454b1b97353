import { readWithWorkspaceAccessRetry } from '@/application/workspace/workspace_access'
import { mapResult } from '@/core/errors/result'
import { isPast, type WorkoutAssignment } from '@/domain/workout/assignments/workout_assignment'
import type {
  AssignmentFilter,
  WorkoutAssignmentRepository,
} from '@/domain/workout/assignments/workout_assignment_repository'
import { PagedCubit } from '@/presentation/shared/lists/paged_cubit'
import { errorNotice, infoNotice, type Notice } from '@/presentation/shared/notices/notice'

export const assignmentShelves = ['active', 'history', 'archived'] as const
export type AssignmentShelf = (typeof assignmentShelves)[number]

interface AssignmentsOf {
  readonly accountId: string
  readonly categoryId: string
  readonly assignments: Pick<WorkoutAssignmentRepository, 'list' | 'setArchived'>
  /** Their membership in the sport is running. */
  readonly isActiveMember: () => boolean
}

/** The programs that an athlete was given, by where they are now. */
export class AssignmentsCubit extends PagedCubit<WorkoutAssignment, AssignmentShelf, string, Notice> {
  constructor(private readonly of: AssignmentsOf) {
    const { assignments, isActiveMember } = of
    super({
      query: 'active',
      keyOf: ({ id }) => id,
      fetch: async (shelf, cursor) => {
        const page = await readWithWorkspaceAccessRetry({
          read: () => assignments.list(filterOf(of, shelf), cursor),
          // Whoever has just joined has put nothing aside.
          hasActiveMembership: () => shelf !== 'archived' && isActiveMember(),
          onProvisioning: () => this.announce(infoNotice('label.workspace_access_provisioning')),
        })
        return mapResult(page, ({ items, next }) => ({
          items: items.filter((one) => isOn(shelf, one)),
          next,
        }))
      },
    })
  }

  /** Puts it aside, or takes it back. */
  readonly toggleArchived = async ({ id, isArchived }: WorkoutAssignment): Promise<void> => {
    const { query: shelf } = this.state
    const answer = await this.of.assignments.setArchived(id, !isArchived)
    if (!answer.ok) return this.announce(errorNotice(answer.failure))
    // Stores the new list of current programs: without a network, the athlete sees the stored one.
    void this.of.assignments.list(filterOf(this.of, 'active'), null)
    if (shelf === this.state.query) this.change(id, () => null)
    // The shelf that is open by now may have been read before the program stood on it.
    else void this.load()
  }
}

const filterOf = ({ accountId, categoryId }: AssignmentsOf, shelf: AssignmentShelf): AssignmentFilter => ({
  categoryId,
  athleteId: accountId,
  status: null,
  includeArchived: shelf === 'archived',
  includeHistory: shelf === 'history',
  excludeSelfAssigned: false,
})

/** The service tells of what was put aside, or is over, together with the rest. */
function isOn(shelf: AssignmentShelf, { isArchived, status }: WorkoutAssignment): boolean {
  if (shelf === 'archived') return isArchived
  return shelf === 'active' || isPast(status)
}
