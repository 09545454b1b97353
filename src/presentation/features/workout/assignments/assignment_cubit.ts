import type { Failure } from '@/core/errors/failure'
import { awaitLater, type Result, valueOr } from '@/core/errors/result'
import { isUnpaid, type WorkoutAssignmentDetails } from '@/domain/workout/assignments/workout_assignment'
import type { WorkoutAssignmentRepository } from '@/domain/workout/assignments/workout_assignment_repository'
import type { WorkoutOrderRepository } from '@/domain/workout/orders/workout_order'
import type { WorkoutProgramSession } from '@/domain/workout/programs/program_tree'
import type { WorkoutRun } from '@/domain/workout/runs/workout_run'
import type { WorkoutRunRepository } from '@/domain/workout/runs/workout_run_repository'
import { Cubit } from '@/platform/state_holders/cubit'
import { errorNotice, type Notice } from '@/presentation/shared/notices/notice'

export interface AssignmentState {
  /** Null until it has loaded. Stays while it is loaded again. */
  readonly assignment: WorkoutAssignmentDetails | null
  /** What the athlete has to pay, in toman. Only fetched while the program awaits its payment. */
  readonly price: number | null
  /** Sessions that were begun on this device and are missing in the assignment, for example because it is not paid. */
  readonly begun: readonly WorkoutProgramSession[]
  /** The recent runs of the assigned program, newest first. */
  readonly runs: readonly WorkoutRun[]
  readonly isLoading: boolean
  /** Why the assignment or its runs could not be loaded. */
  readonly failure: Failure | null
  /** The id of the session that is being prepared. */
  readonly opening: string | null
}

interface AssignmentOfPage {
  readonly assignmentId: string
  readonly assignments: Pick<WorkoutAssignmentRepository, 'get'>
  readonly orders: Pick<WorkoutOrderRepository, 'list'>
  readonly runs: Pick<WorkoutRunRepository, 'listRecent' | 'open' | 'preview' | 'create'>
}

/** One assigned program: loads it, and prepares runs of its sessions. */
export class AssignmentCubit extends Cubit<AssignmentState, Notice> {
  constructor(private readonly page: AssignmentOfPage) {
    super({
      assignment: null,
      price: null,
      begun: [],
      runs: [],
      isLoading: true,
      failure: null,
      opening: null,
    })
  }

  readonly load = async (): Promise<void> => {
    const wanted = this.begin('load')
    const { assignmentId, assignments, runs } = this.page
    this.patch({ isLoading: true })
    let [assignment, done] = await Promise.all([assignments.get(assignmentId), runs.listRecent(assignmentId)])
    const show = () => this.show(wanted, assignment, done)
    await show()
    // If no runs are stored here, the service may still have some. So only then does a missing answer count as a
    // failure.
    const unknownRuns = done.ok && done.value.length === 0 ? done.later : undefined
    const runsThemselves = unknownRuns ?? awaitLater(done)
    // Shows each answer when it comes, without waiting for the other one.
    await Promise.all([
      awaitLater(assignment).then((itself) => {
        assignment = itself
        return show()
      }),
      runsThemselves.then((itself) => {
        done = itself
        return show()
      }),
    ])
    await this.findPrice(wanted)
  }

  private async findPrice(wanted: () => boolean): Promise<void> {
    const { assignment } = this.state
    if (!wanted() || !assignment || !isUnpaid(assignment)) return
    const { assignmentId, orders } = this.page
    const answer = await orders.list({ role: 'member', assignmentId, status: 'PendingPayment' }, null)
    if (wanted() && answer.ok) this.patch({ price: answer.value.items[0]?.amount ?? null })
  }

  private async show(
    wanted: () => boolean,
    assignment: Result<WorkoutAssignmentDetails>,
    done: Result<readonly WorkoutRun[]>,
  ): Promise<void> {
    if (!wanted()) return
    const isLatest = this.begin('show')
    const known = valueOr(done, this.state.runs)
    const latest = valueOr(assignment, this.state.assignment)
    const begun = await this.findBegun(latest?.sessions ?? [], known)
    if (!wanted() || !isLatest()) return
    this.patch({
      isLoading: false,
      failure: assignment.ok ? (done.ok ? null : done.failure) : assignment.failure,
      assignment: latest,
      runs: known,
      begun,
    })
  }

  private async findBegun(
    sessions: readonly WorkoutProgramSession[],
    runs: readonly WorkoutRun[],
  ): Promise<WorkoutProgramSession[]> {
    const isMissing = (run: WorkoutRun) =>
      run.status === 'inProgress' && !sessions.some(({ id }) => id === run.assignedWorkoutSessionId)
    const opened = await Promise.all(runs.filter(isMissing).map(({ id }) => this.page.runs.open(id)))
    return opened.flatMap((answer) => valueOr(answer, null)?.session ?? [])
  }

  /**
   * Prepares a run of the session, or continues the unfinished one. Returns its id, or null if there is nothing to
   * open, for example after a failure, or if `confirm` returns false. Calls `confirm` with the warnings, even if there
   * are none.
   */
  readonly open = async (
    sessionId: string,
    confirm: (warnings: readonly string[]) => Promise<boolean>,
  ): Promise<string | null> => {
    if (this.state.opening !== null) return null
    const wanted = this.begin('open')
    this.patch({ opening: sessionId })
    try {
      const preview = await this.page.runs.preview(this.page.assignmentId, sessionId)
      if (!wanted()) return null
      if (!preview.ok) {
        this.announce(errorNotice(preview.failure))
        return null
      }
      const { warnings } = preview.value
      if (!(await confirm(warnings))) return null
      const runId = await this.page.runs.create(preview.value)
      if (!wanted()) return null
      if (runId.ok) return runId.value
      this.announce(errorNotice(runId.failure))
      return null
    } finally {
      this.patch({ opening: null })
    }
  }
}
