import { expect, it, vi } from 'vitest'
import { NetworkFailure } from '@/core/errors/failure'
import { failed, success } from '@/core/errors/result'
import { localDay } from '@/core/json/calendar_day'
import type { MeasurementProgress } from '@/domain/workout/records/body_measurement'
import { calendarSystemOf } from '@/presentation/shared/pickers/calendar_system'
import { HeldOperation } from '@/presentation/shared/testing/held_operation'
import { monthsBefore, ProgressCubit } from './progress_cubit'

const jalali = calendarSystemOf('fa')
const gregorian = calendarSystemOf('en')

it.each([
  ['2025-05-31', 3, '2025-02-28'],
  ['2024-05-31', 3, '2024-02-29'],
  ['2025-01-15', 3, '2024-10-15'],
  ['2025-12-31', 12, '2024-12-31'],
])('%s is %i months after %s', (day, count, expected) => {
  expect(localDay(monthsBefore(new Date(`${day}T00:00`), count, gregorian))).toBe(expected)
})

it.each([
  [{ year: 1403, month: 6, day: 31 }, 3, { year: 1403, month: 3, day: 31 }],
  [{ year: 1403, month: 11, day: 30 }, 6, { year: 1403, month: 5, day: 30 }],
  [{ year: 1404, month: 3, day: 31 }, 3, { year: 1403, month: 12, day: 30 }],
  [{ year: 1403, month: 3, day: 31 }, 3, { year: 1402, month: 12, day: 29 }],
  [{ year: 1403, month: 1, day: 31 }, 3, { year: 1402, month: 10, day: 30 }],
])('in the Persian calendar %o is %i months after %o', (day, count, expected) => {
  expect(jalali.read(monthsBefore(jalali.toDate(day), count, jalali))).toEqual(expected)
})

const today = new Date(2025, 4, 31)
const tomorrow = new Date(2025, 5, 1)
const progress = (value: number): MeasurementProgress => ({
  ...{ points: [{ date: today, value }], first: null, last: null, bucketDays: 1 },
  ...{ change: null, percentChange: null },
})

it('shows only the answer to the latest request', async () => {
  const asked = new HeldOperation<string, MeasurementProgress>()
  const cubit = new ProgressCubit({
    scope: { categoryId: 'c1', athleteId: null },
    measurements: {
      getProgress: (_, field, { from, to }) => asked.call([field, localDay(from), localDay(to)].join()),
    },
    calendar: gregorian,
    today: () => today,
  })
  void cubit.load()
  void cubit.selectField('waistCm')
  await asked.answer(success(progress(1)))
  expect(cubit.state.progress).toBeNull()
  await asked.answer(success(progress(2)))
  expect(cubit.state.progress).toEqual(progress(2))

  // "Custom" begins with the days that are already shown, so it needs no request. Impossible periods are not requested.
  await cubit.selectPeriod('custom')
  await cubit.selectDays({ from: tomorrow })
  expect(cubit.state).toMatchObject({ progress: null, isLoading: false })
  void cubit.selectPeriod('year')
  await asked.answer(failed(new NetworkFailure()))
  void cubit.selectPeriod('custom')
  expect(asked.calls).toEqual([
    'weightKg,2025-02-28,2025-05-31',
    'waistCm,2025-02-28,2025-05-31',
    'waistCm,2024-05-31,2025-05-31',
    'waistCm,2024-05-31,2025-05-31',
  ])
})

it('reaches to the new day if the page stays open over midnight', async () => {
  let now = today
  const getProgress = vi.fn(async () => success(progress(1)))
  const cubit = new ProgressCubit({
    scope: { categoryId: 'c1', athleteId: null },
    measurements: { getProgress },
    calendar: gregorian,
    today: () => now,
  })
  await cubit.load()
  now = tomorrow
  await cubit.load()
  expect(getProgress).toHaveBeenLastCalledWith(expect.anything(), 'weightKg', {
    from: new Date(2025, 2, 1),
    to: tomorrow,
  })
})
