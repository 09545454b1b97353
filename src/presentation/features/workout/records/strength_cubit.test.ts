import { expect, it } from 'vitest'
import { NetworkFailure } from '@/core/errors/failure'
import { failed, success } from '@/core/errors/result'
import type { MovementStrengthList } from '@/domain/workout/records/one_rep_max'
import { HeldOperation } from '@/presentation/shared/testing/held_operation'
import { StrengthCubit } from './strength_cubit'

const page = (name: string, next: number | null = null): MovementStrengthList => ({
  items: [{ movementId: name, name, latestValueKg: null, latestMeasuredAtUtc: null }],
  ...{ next, categories: [], movementCategoryId: 'legs' },
})

it('shows only the page that was requested last, for the chosen athlete', async () => {
  const asked = new HeldOperation<string, MovementStrengthList>()
  const cubit = new StrengthCubit({
    ...{ categoryId: 'c1', isCoach: true, now: () => new Date(0) },
    records: {
      listMovements: ({ athleteId }, category, number) => asked.call([athleteId, category, number].join()),
      listHistory: async () => success({ items: [], next: null }),
      create: async () => success('r1'),
    },
  })
  const shown = () => cubit.state.movements?.map(({ name }) => name)
  await cubit.load()
  expect(asked.calls).toEqual([])

  void cubit.chooseAthlete('sara')
  void cubit.chooseAthlete('ali')
  await asked.answer(success(page('of sara')))
  expect(shown()).toBeUndefined()
  await asked.answer(success(page('squat', 2)))
  void cubit.turnTo(2)
  await asked.answer(failed(new NetworkFailure()))
  expect(shown()).toEqual(['squat'])
  void cubit.retry()
  await asked.answer(success(page('press')))
  expect([cubit.state.page, shown()]).toEqual([2, ['press']])

  // After a new value, the page is loaded again, to show it.
  const [press] = cubit.state.movements ?? []
  if (press) await cubit.add(press, 100)
  void cubit.selectCategory('arms')
  expect(asked.calls).toEqual(['sara,,1', 'ali,,1', 'ali,legs,2', 'ali,legs,2', 'ali,legs,2', 'ali,arms,1'])
})
