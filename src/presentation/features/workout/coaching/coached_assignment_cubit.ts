import type { Failure } from '@/core/errors/failure'
import { awaitLater, valueOr } from '@/core/errors/result'
import {
  canCancel,
  type WorkoutAssignmentDetails,
  type WorkoutAssignmentProgress,
} from '@/domain/workout/assignments/workout_assignment'
import type { WorkoutAssignmentRepository } from '@/domain/workout/assignments/workout_assignment_repository'
import { Cubit } from '@/platform/state_holders/cubit'
import { errorNotice, type Notice } from '@/presentation/shared/notices/notice'

export interface CoachedAssignmentState {
  /** Null until it has loaded. Stays while it is loaded again. */
  readonly assignment: WorkoutAssignmentDetails | null
  /** Null if it could not be loaded. The program is shown without it. */
  readonly progress: WorkoutAssignmentProgress | 'loading' | null
  readonly isLoading: boolean
  readonly failure: Failure | null
  readonly isCancelling: boolean
}

interface CoachedAssignmentOf {
  readonly assignmentId: string
  readonly assignments: Pick<WorkoutAssignmentRepository, 'get' | 'getProgress' | 'cancel'>
}

/** A program that was assigned to an athlete, for the coach who supervises them. */
export class CoachedAssignmentCubit extends Cubit<CoachedAssignmentState, Notice> {
  constructor(private readonly of: CoachedAssignmentOf) {
    super({ assignment: null, progress: 'loading', isLoading: true, failure: null, isCancelling: false })
  }

  readonly load = async (): Promise<void> => {
    if (this.state.isCancelling) return
    await Promise.all([this.loadAssignment(), this.loadProgress()])
  }

  private async loadAssignment(): Promise<void> {
    const wanted = this.begin('load')
    this.patch({ isLoading: true })
    const assignment = await this.of.assignments.get(this.of.assignmentId)
    if (!wanted()) return
    if (!assignment.ok) return this.patch({ isLoading: false, failure: assignment.failure })
    this.patch({ assignment: assignment.value, isLoading: false, failure: null })
    const itself = await awaitLater(assignment)
    if (wanted()) this.patch(itself.ok ? { assignment: itself.value } : { failure: itself.failure })
  }

  private async loadProgress(): Promise<void> {
    const wanted = this.begin('progress')
    this.patch({ progress: this.state.progress ?? 'loading' })
    const progress = await this.of.assignments.getProgress(this.of.assignmentId)
    if (wanted()) this.patch({ progress: valueOr(progress, null) })
  }

  /** Ends the coach's supervision. */
  readonly cancel = async (reason: string): Promise<void> => {
    const { assignment, isCancelling } = this.state
    if (!assignment || !canCancel(assignment) || isCancelling) return
    // Discards the answer to a running request, because it would be from before the cancellation.
    this.begin('load')
    this.patch({ isCancelling: true, isLoading: false })
    const status = await this.of.assignments.cancel(this.of.assignmentId, reason)
    if (!status.ok) {
      this.patch({ isCancelling: false })
      this.announce(errorNotice(status.failure))
      // The cancellation may have worked all the same, so the present state is needed.
      return this.load()
    }
    const cancelled = { ...assignment, status: status.value, cancellationReason: reason }
    this.patch({ isCancelling: false, assignment: cancelled })
  }
}
