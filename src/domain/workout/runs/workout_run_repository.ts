import type { Observable } from 'rxjs'
import type { Result } from '@/core/errors/result'
import type { Page } from '@/core/json/page'
import type { OpenRun, RunOnDevice, WorkoutRun, WorkoutStartPreview } from './workout_run'

/**
 * The runs of assigned sessions. They are created, done and finished on this device, even offline. Their results are
 * sent to the service afterwards.
 */
export abstract class WorkoutRunRepository {
  /** The runs of an assignment, not sorted. The first page has those on this device, without asking the service. */
  abstract list(assignmentId: string, cursor: string | null): Promise<Result<Page<WorkoutRun>>>
  /** The newest runs, and all on this device. If the service is slow, those on this device may be returned alone. */
  abstract listRecent(assignmentId: string): Promise<Result<readonly WorkoutRun[]>>
  /** The present state of a run: as stored on this device or, if it is not there, from the service. */
  abstract get(runId: string): Promise<Result<WorkoutRun>>

  /** If the session has an unfinished run, the preview has the id of that run, which will be continued. */
  abstract preview(assignmentId: string, sessionId: string): Promise<Result<WorkoutStartPreview>>
  /**
   * Creates the run of the preview and returns its id. If the session has an unfinished run, returns the id of that
   * run.
   */
  abstract create(preview: WorkoutStartPreview): Promise<Result<string>>
  /** Returns what is needed to do the run; null if it is finished or not on this device. */
  abstract open(runId: string): Promise<Result<OpenRun | null>>
  /** Begins the run. Its loads are calculated from the athlete's measurements at this time. */
  abstract start(runId: string): Promise<Result<void>>
  /**
   * Confirms the stage after the first `completed` ones, together with the athlete's new position. Returns false if the
   * run has progressed elsewhere, for example in another window: it has to be opened again.
   */
  abstract advance(runId: string, completed: number, position: string): Promise<Result<boolean>>
  abstract savePosition(runId: string, position: string): Promise<Result<void>>
  /** Finishes the run and begins to send its result, without waiting for the answer. */
  abstract finish(runId: string, result: { totalStages: number; notes: string }): Promise<Result<WorkoutRun>>

  /** Emits the run and its changes, even while its result is being sent; null if it is not on this device. */
  abstract watch(runId: string): Observable<RunOnDevice | null>
  /** Sends up to 100 waiting results. With an id, sends only that run's result, even if it was refused before. */
  abstract synchronize(runId?: string): Promise<Result<void>>
  /** Like `synchronize`, but also sends refused results: for example, because the athlete has paid since. */
  abstract sendAll(): Promise<Result<void>>
  /** Whether there are results that the service does not have, including those that it has refused. */
  abstract hasUnsentResults(): Promise<Result<boolean>>
  /** Whether there are results that can be sent automatically. Refused ones do not count. */
  abstract hasRetryableReports(): Promise<Result<boolean>>
}
