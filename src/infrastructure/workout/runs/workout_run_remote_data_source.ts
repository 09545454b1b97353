import { enveloped, type JsonRecord, record } from '@/core/json/json_reader'
import type { AppHttpClient } from '@/core/network/app_http_client'
import type { WorkoutRun } from '@/domain/workout/runs/workout_run'
import { fitnessService } from '@/infrastructure/http/service_addresses'
import { readWorkoutRun } from './workout_run_dto'

/** All methods but `get` return the service's JSON as received, because it is stored on the device. */
export class WorkoutRunRemoteDataSource {
  constructor(private readonly http: AppHttpClient) {}

  async list(assignmentId: string, cursor: string | null): Promise<JsonRecord> {
    const response = await this.http.get(fitnessService`Workouts/assignments/${assignmentId}/sessions/page`, {
      query: { pageSize: 20, cursor },
    })
    return response.read(enveloped(record, 'data'))
  }

  async getStartPreview(assignmentId: string, sessionId: string): Promise<JsonRecord> {
    const response = await this.http.get(
      fitnessService`Workouts/assignments/${assignmentId}/sessions/${sessionId}/start-preview`,
    )
    return response.read(enveloped(record, 'data'))
  }

  async get(runId: string): Promise<WorkoutRun> {
    const response = await this.http.get(fitnessService`Workouts/sessions/${runId}`)
    return response.read(enveloped(readWorkoutRun, 'data'))
  }

  /** Can be repeated: a known result changes nothing. Returns the run as the service has it. */
  async submitReport(run: WorkoutRun, report: JsonRecord): Promise<JsonRecord> {
    const { id, assignmentId, assignedWorkoutSessionId } = run
    const response = await this.http.put(
      fitnessService`Workouts/assignments/${assignmentId}/sessions/${assignedWorkoutSessionId}/reports/${id}`,
      { body: report, ifUnanswered: 'sendAgain' },
    )
    return response.read(enveloped(record, 'data'))
  }
}
