import { localDay } from '@/core/json/calendar_day'
import { enveloped } from '@/core/json/json_reader'
import type { Page } from '@/core/json/page'
import type { AppHttpClient } from '@/core/network/app_http_client'
import type { RecordScope } from '@/domain/workout/records/body_measurement_repository'
import type { MovementStrengthList, NewOneRepMax, OneRepMax } from '@/domain/workout/records/one_rep_max'
import type { ServiceClock } from '@/infrastructure/device/service_clock'
import { found, type OpenChanges } from '@/infrastructure/http/open_changes'
import { fitnessService } from '@/infrastructure/http/service_addresses'
import { readNewId, readOneRepMaxPage, readStrengthPage } from './record_dto'

/** Sent instead of the caller's own id. */
const ownId = '00000000-0000-0000-0000-000000000000'

export class OneRepMaxRemoteDataSource {
  constructor(
    private readonly http: AppHttpClient,
    private readonly changes: OpenChanges,
    private readonly clock: Pick<ServiceClock, 'told'>,
  ) {}

  async listMovements(
    scope: RecordScope,
    movementCategoryId: string | null,
    page: number,
  ): Promise<MovementStrengthList> {
    const response = await this.http.get(fitnessService`Workouts/one-rep-maxes/movements`, {
      query: { ...scope, movementCategoryId, page, pageSize: 100 },
    })
    return response.read(enveloped(readStrengthPage(page), 'data'))
  }

  async listHistory(scope: RecordScope, movementId: string, cursor: string | null): Promise<Page<OneRepMax>> {
    const response = await this.http.get(
      fitnessService`Workouts/one-rep-maxes/movements/${movementId}/history`,
      { query: { ...scope, cursor, pageSize: 20 } },
    )
    return response.read(enveloped(readOneRepMaxPage, 'data'))
  }

  async create(scope: RecordScope, given: NewOneRepMax): Promise<string> {
    const { isCoachReported, ...record } = given
    const { movementId, valueKg } = record
    // Converts the time to the service's clock. If the phone's date is wrong, an older maximum could otherwise count.
    const measuredAtUtc = new Date(record.measuredAtUtc.getTime() + this.clock.told.ahead)
    return this.changes.makeOnce({
      name: `one-rep-max/${scope.athleteId}/${movementId}`,
      // The same value on the same day counts as a repetition, because a duplicate could not be deleted.
      wanted: { valueKg, day: localDay(measuredAtUtc) },
      isPersonal: true,
      send: async () => {
        const response = await this.http.post(fitnessService`Workouts/one-rep-maxes`, {
          ifUnanswered: 'leaveOpen',
          body: {
            ...record,
            measuredAtUtc,
            categoryId: scope.categoryId,
            athleteId: scope.athleteId ?? ownId,
            source: isCoachReported ? 'coach_reported' : 'athlete_reported',
          },
        })
        return readNewId(response.data, 'Response')
      },
      find: async (wanted) => {
        const { items } = await this.listHistory(scope, movementId, null)
        const isWanted = (one: OneRepMax) =>
          one.valueKg === wanted.valueKg && localDay(one.measuredAtUtc) === wanted.day
        return found(items.find(isWanted)?.id)
      },
    })
  }
}
