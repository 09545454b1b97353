import type { Failure } from '@/core/errors/failure'
import {
  canCancel,
  type WorkoutAssignmentDetails,
  type WorkoutAssignmentProgress,
  withStatus,
} from '@/domain/workout/assignments/workout_assignment'
import type { WorkoutAssignmentRepository } from '@/domain/workout/assignments/workout_assignment_repository'
import { Cubit } from '@/platform/state_holders/cubit'
import { errorNotice, type Notice } from '@/presentation/shared/notices/notice'

export interface CoachedAssignmentState {
  /** What is known stays while it is read anew. */
  readonly assignment: WorkoutAssignmentDetails | null
  /** Null when it could not be read; the program is there without it. */
  readonly progress: WorkoutAssignmentProgress | null
  readonly isLoading: boolean
  readonly failure: Failure | null
  readonly isCancelling: boolean
}

interface CoachedAssignmentOf {
  readonly assignmentId: string
  readonly assignments: Pick<WorkoutAssignmentRepository, 'get' | 'getProgress' | 'cancel'>
}

/** One program in the hands of an athlete, for the coach who looks after it. */
export class CoachedAssignmentCubit extends Cubit<CoachedAssignmentState, Notice> {
  constructor(private readonly of: CoachedAssignmentOf) {
    super({ assignment: null, progress: null, isLoading: true, failure: null, isCancelling: false })
  }

  readonly load = async (): Promise<void> => {
    if (this.state.isCancelling) return
    const wanted = this.begin('load')
    const { assignmentId, assignments } = this.of
    this.patch({ isLoading: true })
    const [assignment, progress] = await Promise.all([
      assignments.get(assignmentId),
      assignments.getProgress(assignmentId),
    ])
    if (!wanted()) return
    this.patch(
      assignment.ok
        ? {
            assignment: assignment.value,
            progress: progress.ok ? progress.value : null,
            isLoading: false,
            failure: null,
          }
        : { isLoading: false, failure: assignment.failure },
    )
  }

  /** Ends the coach's supervision. */
  readonly cancel = async (reason: string): Promise<void> => {
    const { assignment, isCancelling } = this.state
    if (!assignment || !canCancel(assignment) || isCancelling) return
    // What is being read tells of the time before.
    this.begin('load')
    this.patch({ isCancelling: true, isLoading: false })
    const status = await this.of.assignments.cancel(this.of.assignmentId, reason)
    if (!status.ok) {
      this.patch({ isCancelling: false })
      this.announce(errorNotice(status.failure))
      // It may have worked all the same.
      return this.load()
    }
    this.patch({ isCancelling: false, assignment: withStatus(assignment, status.value, reason) })
  }
}
