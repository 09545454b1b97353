import { expect, it, vi } from 'vitest'
import { NetworkFailure, ServerFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import type { Page } from '@/core/json/page'
import type { BodyMeasurement } from '@/domain/workout/records/body_measurement'
import { HeldOperation } from '@/presentation/shared/testing/held_operation'
import { MeasurementsCubit } from './measurements_cubit'

const measured = (id: string, day: number): BodyMeasurement => ({
  ...{ id, date: new Date(2025, 2, day), values: {}, attachmentCount: 0 },
})

function records() {
  const list = new HeldOperation<string | null, Page<BodyMeasurement>>()
  const steps: string[] = []
  const step = (name: string) => async (): Promise<Result<void>> => {
    steps.push(name)
    return success()
  }
  const remove = vi.fn(step('delete'))
  const create = vi.fn(async (): Promise<Result<string>> => success('old'))
  const cubit = new MeasurementsCubit({
    ...{ accountId: 'me', categoryId: 'c1' },
    measurements: {
      list: (_, cursor) => list.call(cursor),
      find: async (_, id) => success(measured(id, 1)),
      create,
      delete: remove,
    },
    uploads: {
      pause: async () => void steps.push('pause'),
      findAttached: async () => [],
      discardAll: step('discard'),
      reconcile: async () => {},
    },
  })
  const idsAfter = async (items: BodyMeasurement[], next: string | null = null) => {
    await list.answer(success({ items, next }))
    return cubit.state.items.map(({ id }) => id)
  }
  return { cubit, idsAfter, steps, remove, create }
}

it('shows a new measurement of an old day, even before its page is loaded', async () => {
  const { cubit, idsAfter } = records()
  await cubit.add(new Date(2025, 2, 1), { weightKg: 80 })
  expect(await idsAfter([measured('a', 9), measured('b', 8)], 'more')).toEqual(['a', 'b', 'old'])
  void cubit.loadMore()
  expect(await idsAfter([measured('c', 3), measured('old', 1)])).toEqual(['a', 'b', 'c', 'old'])
})

it('shows a measurement that was saved although the answer was lost', async () => {
  const { cubit, idsAfter, create } = records()
  create.mockResolvedValueOnce(failed(new NetworkFailure()))
  await cubit.add(new Date(2025, 2, 9), { weightKg: 80 })
  expect(await idsAfter([measured('a', 9)])).toEqual(['a'])
})

it('deletes a measurement first, and its uploads only if that has worked', async () => {
  const { cubit, idsAfter, steps, remove } = records()
  void cubit.load()
  const [first, second] = [measured('a', 9), measured('b', 8)]
  await idsAfter([first, second])
  remove.mockResolvedValueOnce(failed(new ServerFailure()))
  await cubit.delete(first)
  expect([cubit.state.items.length, ...steps]).toEqual([2, 'pause'])

  // The answer to this request was made before the deletion, so it still has the measurement.
  void cubit.load()
  await cubit.delete(first)
  expect(steps).toEqual(['pause', 'pause', 'delete', 'discard'])
  expect(await idsAfter([first, second])).toEqual(['b'])
  expect(await idsAfter([second])).toEqual(['b'])
})

it('adds and deletes measurements of the right athlete, even if another one is chosen meanwhile', async () => {
  const { cubit, idsAfter, remove } = records()
  void cubit.ask('sara')
  const measurement = measured('a', 9)
  await idsAfter([measurement])
  await cubit.add(new Date(2025, 2, 1), { weightKg: 80 })
  expect(await idsAfter([measurement])).toEqual(['a', 'old'])
  const deleted = cubit.delete(measurement)
  void cubit.ask('ali')
  await deleted
  expect(remove).toHaveBeenCalledWith({ categoryId: 'c1', athleteId: 'sara' }, measurement)
  expect(await idsAfter([measured('b', 8)])).toEqual(['b'])
})
