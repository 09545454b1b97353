import { it } from 'vitest'
import { type ClientCase, fakeService } from '@/infrastructure/http/test/fake_service'
import { BodyMeasurementRemoteDataSource } from './body_measurement_remote_data_source'
import { MeasurementMediaRemoteDataSource } from './measurement_media_remote_data_source'
import { OneRepMaxRemoteDataSource } from './one_rep_max_remote_data_source'

const { http, changes, check } = fakeService()
const measurements = new BodyMeasurementRemoteDataSource(http, changes)
const media = new MeasurementMediaRemoteDataSource(http)
const strength = new OneRepMaxRemoteDataSource(http, changes, { told: { ahead: 0, toldAt: 0 } })
const own = { categoryId: 'c1', athleteId: null }
const base = '/fitness/api/v1/Workouts'
const measuring = {
  call: () => measurements.create(own, new Date(2025, 2, 1), { weightKg: 80 }),
  request: `POST ${base}/body-measurements`,
  body: { weightKg: 80, date: '2025-03-01', categoryId: 'c1' },
}
const deleting = {
  call: () =>
    measurements.delete(own, { id: 'm1', date: new Date(2025, 2, 1), values: {}, attachmentCount: 0 }),
  request: `DELETE ${base}/body-measurements/m1?categoryId=c1`,
}

it.each<ClientCase>([
  { ...measuring, answer: { data: 17 }, result: '17' },
  { ...measuring, answer: 'm1', result: 'm1' },
  { ...measuring, answer: { data: '' }, error: "Response doesn't contain an id" },
  {
    call: () => measurements.find({ categoryId: 'c1', athleteId: 'u1' }, 'm1'),
    request: `GET ${base}/body-measurements?categoryId=c1&athleteId=u1&pageSize=1&measurementId=m1`,
    answer: { items: [{ id: 'm1', date: '2025-03-01T00:00:00Z', weightKg: 80, hipCm: null }] },
    result: { id: 'm1', date: new Date(2025, 2, 1), values: { weightKg: 80 }, attachmentCount: 0 },
  },
  // The record is gone already, because the answer to an earlier attempt was lost.
  { ...deleting, status: 404, answer: {}, result: undefined },
  {
    ...deleting,
    status: 409,
    answer: { code: 'workout.measurements.media.record_missing' },
    result: undefined,
  },
  {
    call: () => media.delete({ measurementId: 'm1', categoryId: 'c1', athleteId: 'u1' }, 'a1'),
    request: `DELETE ${base}/body-measurements/m1/attachments/a1?categoryId=c1&athleteId=u1`,
    ...{ status: 404, answer: {}, result: undefined },
  },
  {
    call: () => media.discardUpload({ measurementId: 'm1', categoryId: 'c1', athleteId: 'u1' }, 'f/1'),
    request: `DELETE ${base}/body-measurements/m1/uploads/f%2F1?categoryId=c1&athleteId=u1`,
  },
  {
    call: () =>
      strength.create(own, {
        movementId: 'squat',
        valueKg: 100,
        measuredAtUtc: new Date(0),
        isCoachReported: false,
      }),
    request: `POST ${base}/one-rep-maxes`,
    body: {
      movementId: 'squat',
      valueKg: 100,
      measuredAtUtc: '1970-01-01T00:00:00.000Z',
      categoryId: 'c1',
      athleteId: '00000000-0000-0000-0000-000000000000',
      source: 'athlete_reported',
    },
    answer: { data: 'r1' },
    result: 'r1',
  },
])('$request', check)
