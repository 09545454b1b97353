import { NEVER } from 'rxjs'
import { success } from '@/core/errors/result'
import type { WorkoutProgramSession } from '@/domain/workout/programs/program_tree'
import type { OpenRun, WorkoutRun } from '@/domain/workout/runs/workout_run'

/** A single run of a session, to try it out. It exists only in memory, and is never sent to the service. */
export class DemoRuns {
  private run: WorkoutRun
  private position: string | null = null

  constructor(private readonly session: WorkoutProgramSession) {
    this.run = {
      id: 'demo',
      assignmentId: 'demo',
      assignedWorkoutSessionId: session.id,
      status: 'planned',
      scheduledDate: null,
      suggestedDate: null,
      startedAtUtc: null,
      completedAtUtc: null,
      completedStages: 0,
      totalStages: 0,
      notes: null,
      recordedByUserId: null,
      isExtra: false,
      targetOrdinal: null,
      syncStatus: 'local',
      syncFailure: null,
    }
  }

  async open() {
    const { run, session, position } = this
    return success<OpenRun>({ run, session, basis: null, position })
  }

  async start() {
    this.run = { ...this.run, status: 'inProgress' }
    return success()
  }

  async advance(_runId: string, completed: number, position: string) {
    this.run = { ...this.run, completedStages: completed + 1 }
    this.position = position
    return success(true)
  }

  async savePosition(_runId: string, position: string) {
    this.position = position
    return success()
  }

  async get() {
    return success(this.run)
  }

  async finish(_runId: string, result: Pick<WorkoutRun, 'totalStages' | 'notes'>) {
    this.run = { ...this.run, ...result, status: 'completed' }
    return success(this.run)
  }

  /** No other device can change this run. */
  watch() {
    return NEVER
  }

  /** There is nothing to send. */
  async synchronize() {
    return success()
  }
}
