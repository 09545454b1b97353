import type { Observable } from 'rxjs'
import type { Result } from '@/core/errors/result'
import type { Page } from '@/core/json/page'
import type { OpenRun, RunOnDevice, WorkoutRun, WorkoutStartPreview } from './workout_run'

/**
 * The runs of assigned sessions. They are made, done and finished on this device, with or without a network; the
 * result goes to the service later.
 */
export abstract class WorkoutRunRepository {
  /** What was done of an assignment, in no order. The first page is what this device knows; it waits for nobody. */
  abstract list(assignmentId: string, cursor: string | null): Promise<Result<Page<WorkoutRun>>>
  /** The newest ones, and all that this device knows. Does not wait for the service for long. */
  abstract listRecent(assignmentId: string): Promise<Result<readonly WorkoutRun[]>>
  /** One as it stands, on this device or elsewhere. */
  abstract get(runId: string): Promise<Result<WorkoutRun>>

  /** An unfinished run of the session goes on: the preview then has its id. */
  abstract preview(assignmentId: string, sessionId: string): Promise<Result<WorkoutStartPreview>>
  /** Makes the run of the preview, and answers its id; that of the unfinished one where the session has one. */
  abstract create(preview: WorkoutStartPreview): Promise<Result<string>>
  /** What is needed to do it; null when it is finished, or not of this device. */
  abstract open(runId: string): Promise<Result<OpenRun | null>>
  /** Its time begins. Its loads come from the athlete's measurements of now. */
  abstract start(runId: string): Promise<Result<void>>
  /**
   * Confirms the stage after the first `completed` ones, together with the athlete's new position. False when the run
   * has gone on elsewhere, in another window, say: open it again.
   */
  abstract advance(runId: string, completed: number, position: string): Promise<Result<boolean>>
  abstract savePosition(runId: string, position: string): Promise<Result<void>>
  /** Its result is sent at once if it can be. */
  abstract finish(runId: string, result: { totalStages: number; notes: string }): Promise<Result<WorkoutRun>>

  /** Follows a run of this device, also on the way of its result; null when it has none of this id. */
  abstract watch(runId: string): Observable<RunOnDevice | null>
  /** Sends what waits; with an id, that result also when it was refused before. */
  abstract synchronize(runId?: string): Promise<Result<void>>
  /** Sends what waits, and all that was refused before: the athlete has paid since, say. */
  abstract sendAll(): Promise<Result<void>>
  /** Results that the service does not have, also those that it has refused. */
  abstract hasUnsentResults(): Promise<Result<boolean>>
  /** Results that can be sent by themselves. */
  abstract hasRetryableReports(): Promise<Result<boolean>>
}
