import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import { guarded } from '@/core/errors/guarded'
import { localDay } from '@/core/json/calendar_day'
import type {
  BodyMeasurementRepository,
  RecordScope,
} from '@/domain/workout/records/body_measurement_repository'
import type { OneRepMaxRepository } from '@/domain/workout/records/one_rep_max'
import type { StoredMeasurementsDao } from '../offline/stored_measurements_dao'
import type { BodyMeasurementRemoteDataSource } from './body_measurement_remote_data_source'
import type { OneRepMaxRemoteDataSource } from './one_rep_max_remote_data_source'

// Accepted records are also written into the stored assignments. If that fails, the record still counts as saved.

const athleteOf = ({ athleteId }: RecordScope) => athleteId ?? AccountContext.currentId

export function createBodyMeasurementRepository(
  remote: BodyMeasurementRemoteDataSource,
  stored: StoredMeasurementsDao,
  guard: Guard,
): BodyMeasurementRepository {
  const source = guarded('BodyMeasurementRepository', remote, guard)
  return {
    ...source,
    async create(scope, date, values) {
      const created = await source.create(scope, date, values)
      const { weightKg = 0 } = values
      if (created.ok && weightKg > 0) {
        const weight = { day: localDay(date), weightKg }
        await guard.runBoundary(
          () => stored.saveBodyWeight(AccountContext.currentId, athleteOf(scope), weight),
          'BodyMeasurementRepository.saveBodyWeight',
        )
      }
      return created
    },
    async delete(scope, measurement) {
      const deleted = await source.delete(scope, measurement)
      if (deleted.ok) {
        const day = localDay(measurement.date)
        await guard.runBoundary(
          () => stored.forgetBodyWeight(AccountContext.currentId, athleteOf(scope), day),
          'BodyMeasurementRepository.forgetBodyWeight',
        )
      }
      return deleted
    },
  }
}

export function createOneRepMaxRepository(
  remote: OneRepMaxRemoteDataSource,
  stored: StoredMeasurementsDao,
  guard: Guard,
): OneRepMaxRepository {
  const source = guarded('OneRepMaxRepository', remote, guard)
  return {
    ...source,
    async create(scope, record) {
      const created = await source.create(scope, record)
      if (created.ok) {
        const { categoryId } = scope
        await guard.runBoundary(
          () => stored.saveOneRepMax(AccountContext.currentId, athleteOf(scope), { ...record, categoryId }),
          'OneRepMaxRepository.saveOneRepMax',
        )
      }
      return created
    },
  }
}
