import { expect, it } from 'vitest'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import { StoredMeasurementsDao } from './stored_measurements_dao'
import { documentKeys, WorkoutDocumentDao } from './workout_document_dao'

const database = openMemoryAppDatabase()
const documents = new WorkoutDocumentDao(database)
const measurements = new StoredMeasurementsDao(database)
const key = documentKeys.assignment('a1')
const stored = { athleteId: 'u1', categoryId: 'c1', oneRepMaxes: null }
const read = () => documents.get('me', key)

it('keeps the newest body weight, and forgets it only together with its own record', async () => {
  await documents.save('me', key, stored)
  await measurements.saveBodyWeight('me', 'u1', { day: '2025-03-02', weightKg: 80 })
  await measurements.saveBodyWeight('me', 'u1', { day: '2025-03-01', weightKg: 90 })
  await measurements.saveBodyWeight('me', 'u2', { day: '2025-03-03', weightKg: 70 })
  await measurements.forgetBodyWeight('me', 'u1', '2025-03-01')
  expect(await read()).toMatchObject({ bodyWeightKg: 80, bodyWeightMeasuredAt: '2025-03-02T00:00:00.000' })

  await measurements.saveBodyWeight('me', 'u1', { day: '2025-03-02', weightKg: 81.5 })
  expect(await read()).toMatchObject({ bodyWeightKg: 81.5 })
  await measurements.forgetBodyWeight('me', 'u1', '2025-03-02')
  expect(await read()).toEqual({ ...stored, bodyWeightKg: null, bodyWeightMeasuredAt: null })
})

it('keeps the newest maximum of each movement in its category', async () => {
  await documents.save('me', key, stored)
  const save = (movementId: string, valueKg: number, day: string, categoryId = 'c1') =>
    measurements.saveOneRepMax('me', 'u1', {
      ...{ categoryId, movementId, valueKg },
      measuredAtUtc: new Date(`${day}T10:00:00Z`),
    })
  await save('squat', 80, '2999-03-02')
  await save('squat', 100, '2025-03-02')
  await save('squat', 90, '2025-03-01')
  await save('a "press".x', 60, '2025-03-01')
  await save('squat', 120, '2025-03-03', 'c2')
  expect(await read()).toMatchObject({ oneRepMaxes: { squat: 100, 'a "press".x': 60 } })
})
