import type { Observable } from 'rxjs'
import type { Result } from '@/core/errors/result'
import type { Page } from '@/core/json/page'
import type { OpenRun, WorkoutRun, WorkoutStartPreview } from './workout_run'

/**
 * The runs of assigned sessions. They are made, done and finished on this device, with or without a network; the
 * result goes to the service later.
 */
export abstract class WorkoutRunRepository {
  /** What was done of an assignment. The first page begins with what only this device knows. */
  abstract list(assignmentId: string, cursor: string | null): Promise<Result<Page<WorkoutRun>>>
  /** One that is finished, on this device or elsewhere. */
  abstract get(runId: string): Promise<Result<WorkoutRun>>

  /** An unfinished run of the session goes on: the preview then has its id. */
  abstract preview(assignmentId: string, sessionId: string): Promise<Result<WorkoutStartPreview>>
  /** Starts the run of the preview, or lets it go on. What it answers can be done here. */
  abstract open(preview: WorkoutStartPreview): Promise<Result<OpenRun>>
  /** Confirms the stage after the first `completed` ones, together with the athlete's new position. */
  abstract advance(runId: string, completed: number, position: string): Promise<Result<void>>
  abstract savePosition(runId: string, position: string): Promise<Result<void>>
  abstract finish(runId: string, result: { totalStages: number; notes: string }): Promise<Result<WorkoutRun>>

  /** Follows a run of this device, also on the way of its result; null when it has none of this id. */
  abstract watch(runId: string): Observable<WorkoutRun | null>
  /** Sends what waits; with an id, that result also when it was refused before. */
  abstract synchronize(runId?: string): Promise<Result<void>>
  /** Results that the service does not have, also those that it has refused. */
  abstract hasUnsentResults(): Promise<Result<boolean>>
  /** Results that can be sent by themselves. */
  abstract hasRetryableReports(): Promise<Result<boolean>>
}
