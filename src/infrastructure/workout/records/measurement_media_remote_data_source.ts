import { enveloped } from '@/core/json/json_reader'
import type { Page } from '@/core/json/page'
import type { AppHttpClient } from '@/core/network/app_http_client'
import type { NewMediaAttachment } from '@/domain/workout/movements/workout_movement'
import type { WorkoutMediaAttachment } from '@/domain/workout/programs/program_tree'
import type { MeasurementOwner } from '@/domain/workout/records/body_measurement'
import { nullWhenMissing } from '@/infrastructure/http/null_when_missing'
import { fitnessService } from '@/infrastructure/http/service_addresses'
import { attachmentToJson, readMediaToken } from '../movements/workout_movement_dto'
import { readMeasurementMedia } from './record_dto'

export class MeasurementMediaRemoteDataSource {
  constructor(private readonly http: AppHttpClient) {}

  async list(
    { measurementId, ...scope }: MeasurementOwner,
    cursor: string | null,
  ): Promise<Page<WorkoutMediaAttachment> & { totalCount: number }> {
    const response = await this.http.get(
      fitnessService`Workouts/body-measurements/${measurementId}/attachments`,
      { query: { ...scope, cursor } },
    )
    return response.read(enveloped(readMeasurementMedia, 'data'))
  }

  async add({ measurementId, ...scope }: MeasurementOwner, attachment: NewMediaAttachment): Promise<void> {
    await this.http.post(fitnessService`Workouts/body-measurements/${measurementId}/attachments`, {
      ifUnanswered: 'leaveOpen',
      body: { ...attachmentToJson(attachment), ...scope },
    })
  }

  /** Also succeeds if the file is gone already, for example because an earlier answer was lost. */
  async delete({ measurementId, ...scope }: MeasurementOwner, attachmentId: string): Promise<void> {
    await nullWhenMissing(
      this.http.delete(
        fitnessService`Workouts/body-measurements/${measurementId}/attachments/${attachmentId}`,
        { ifUnanswered: 'sendAgain', query: scope },
      ),
    )
  }

  async discardUpload({ measurementId, ...scope }: MeasurementOwner, fileId: string): Promise<void> {
    await this.http.delete(fitnessService`Workouts/body-measurements/${measurementId}/uploads/${fileId}`, {
      ifUnanswered: 'sendAgain',
      query: scope,
    })
  }

  async getAccessToken({ measurementId, ...scope }: MeasurementOwner, attachmentId: string): Promise<string> {
    const response = await this.http.get(
      fitnessService`Workouts/body-measurements/${measurementId}/attachments/${attachmentId}/access`,
      { query: scope },
    )
    return response.read(enveloped(readMediaToken, 'data'))
  }
}
