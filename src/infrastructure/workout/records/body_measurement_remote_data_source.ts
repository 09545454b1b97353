import { ServerException } from '@/core/exceptions/server_exception'
import { localDay } from '@/core/json/calendar_day'
import { enveloped } from '@/core/json/json_reader'
import type { Page } from '@/core/json/page'
import type { AppHttpClient } from '@/core/network/app_http_client'
import type {
  BodyMeasurement,
  MeasuredValues,
  MeasurementProgress,
} from '@/domain/workout/records/body_measurement'
import type { RecordScope } from '@/domain/workout/records/body_measurement_repository'
import { enteredMeasurementFields, type MeasurementField } from '@/domain/workout/records/measurement_field'
import { nullWhenMissing } from '@/infrastructure/http/null_when_missing'
import { findOnPages, type OpenChanges } from '@/infrastructure/http/open_changes'
import { fitnessService } from '@/infrastructure/http/service_addresses'
import { readMeasurementPage, readMeasurementProgress, readNewId } from './record_dto'

export class BodyMeasurementRemoteDataSource {
  constructor(
    private readonly http: AppHttpClient,
    private readonly changes: OpenChanges,
  ) {}

  async list(scope: RecordScope, cursor: string | null): Promise<Page<BodyMeasurement>> {
    const response = await this.http.get(fitnessService`Workouts/body-measurements`, {
      query: { ...scope, pageSize: 20, cursor },
    })
    return response.read(enveloped(readMeasurementPage, 'data'))
  }

  async find(scope: RecordScope, measurementId: string): Promise<BodyMeasurement | null> {
    const response = await this.http.get(fitnessService`Workouts/body-measurements`, {
      query: { ...scope, pageSize: 1, measurementId },
    })
    return response.read(enveloped(readMeasurementPage, 'data')).items[0] ?? null
  }

  async create(scope: RecordScope, date: Date, values: MeasuredValues): Promise<string> {
    const { categoryId, athleteId } = scope
    const body = { ...values, date: localDay(date), categoryId, athleteId: athleteId ?? undefined }
    return this.changes.makeOnce({
      name: `measurement/${categoryId}/${athleteId}`,
      wanted: body,
      isPersonal: true,
      send: async () => {
        const response = await this.http.post(fitnessService`Workouts/body-measurements`, {
          ifUnanswered: 'leaveOpen',
          body,
        })
        return readNewId(response.data, 'Response')
      },
      find: (wanted) =>
        findOnPages(
          null,
          (cursor: string | null) => this.list(scope, cursor),
          ({ id, date, values }) => {
            const isSame =
              localDay(date) === wanted.date &&
              enteredMeasurementFields.every((field) => (values[field] ?? 0) === (wanted[field] ?? 0))
            return isSame ? id : null
          },
        ),
    })
  }

  /** Also succeeds if the measurement is gone already, for example because an earlier answer was lost. */
  async delete(scope: RecordScope, { id }: BodyMeasurement): Promise<void> {
    try {
      await nullWhenMissing(
        this.http.delete(fitnessService`Workouts/body-measurements/${id}`, {
          ifUnanswered: 'sendAgain',
          query: { ...scope },
        }),
      )
    } catch (error) {
      const isGone =
        error instanceof ServerException && error.code === 'workout.measurements.media.record_missing'
      if (!isGone) throw error
    }
  }

  async getProgress(
    scope: RecordScope,
    field: MeasurementField,
    { from, to }: { from: Date; to: Date },
  ): Promise<MeasurementProgress> {
    const response = await this.http.get(fitnessService`Workouts/body-measurements/progress`, {
      query: { ...scope, metric: field, from: localDay(from), to: localDay(to) },
    })
    return response.read(enveloped(readMeasurementProgress, 'data'))
  }
}
