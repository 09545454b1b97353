import { readWithWorkspaceAccessRetry } from '@/application/workspace/workspace_access'
import { mapResult } from '@/core/errors/result'
import { isPast, type WorkoutAssignment } from '@/domain/workout/assignments/workout_assignment'
import type { WorkoutAssignmentRepository } from '@/domain/workout/assignments/workout_assignment_repository'
import { PagedCubit } from '@/presentation/shared/lists/paged_cubit'
import { errorNotice, infoNotice, type Notice } from '@/presentation/shared/notices/notice'

export const assignmentShelves = ['active', 'history', 'archived'] as const
export type AssignmentShelf = (typeof assignmentShelves)[number]

interface AssignmentsOf {
  readonly accountId: string
  readonly categoryId: string
  readonly assignments: Pick<WorkoutAssignmentRepository, 'list' | 'setArchived'>
  /** Whether the athlete has an active membership in the sport. */
  readonly isActiveMember: () => boolean
}

/** The programs that were assigned to an athlete: current, past or archived ones. */
export class AssignmentsCubit extends PagedCubit<WorkoutAssignment, AssignmentShelf, string, Notice> {
  constructor(private readonly of: AssignmentsOf) {
    const { accountId: athleteId, categoryId, assignments, isActiveMember } = of
    super({
      query: 'active',
      keyOf: ({ id }) => id,
      fetch: async (shelf, cursor) => {
        const filter = {
          categoryId,
          athleteId,
          status: null,
          includeArchived: shelf === 'archived',
          includeHistory: shelf === 'history',
          excludeSelfAssigned: false,
        }
        const page = await readWithWorkspaceAccessRetry({
          read: () => assignments.list(filter, cursor),
          // If the service refuses the archive, a new member need not wait: they have archived nothing yet.
          hasActiveMembership: () => shelf !== 'archived' && isActiveMember(),
          onProvisioning: () => this.announce(infoNotice('label.workspace_access_provisioning')),
        })
        return mapResult(page, ({ items, next }) => ({
          items: items.filter((one) => shelfOf(one) === shelf),
          next,
        }))
      },
    })
  }

  /** Archives the assignment, or restores it. */
  readonly toggleArchived = async ({ id, isArchived }: WorkoutAssignment): Promise<void> => {
    const { query: shelf } = this.state
    const answer = await this.of.assignments.setArchived(id, !isArchived)
    if (!answer.ok) return this.announce(errorNotice(answer.failure))
    if (shelf === this.state.query) this.change(id, () => null)
    // The user has opened another list meanwhile. It is loaded again, because it may lack the assignment that now
    // belongs to it.
    else void this.load()
  }
}

/** The service returns archived or past assignments only together with the current ones. */
function shelfOf({ isArchived, status }: WorkoutAssignment): AssignmentShelf {
  if (isArchived) return 'archived'
  return isPast(status) ? 'history' : 'active'
}
