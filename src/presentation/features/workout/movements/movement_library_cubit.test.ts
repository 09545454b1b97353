import { Subject } from 'rxjs'
import { expect, it } from 'vitest'
import { type Failure, NetworkFailure, ValidationFailure } from '@/core/errors/failure'
import { failed, success } from '@/core/errors/result'
import type { Page } from '@/core/json/page'
import type { MovementCategory, WorkoutMovement } from '@/domain/workout/movements/workout_movement'
import { HeldOperation } from '@/presentation/shared/testing/held_operation'
import { MovementLibraryCubit } from './movement_library_cubit'

type MovementPage = Page<WorkoutMovement, number>

const legs: MovementCategory = { id: 'legs', name: 'Legs', orderId: 1, movementCount: 2 }
const back: MovementCategory = { id: 'back', name: 'Back', orderId: 3, movementCount: 0 }
const movement = (movementId: string, movementCategoryId = 'legs'): WorkoutMovement => ({
  ...{ movementId, name: movementId, movementCategoryId, createdByPersonId: 'ada', attachments: [] },
})
const page = (names: readonly string[], next: number | null = null) =>
  success<MovementPage>({ items: names.map((name) => movement(name)), next })

function start({ categories = [legs, back] } = {}) {
  const list = new HeldOperation<string, MovementPage>()
  const changes = new Subject<WorkoutMovement | null>()
  let refusal: Failure | null = null
  const answer = async <T>(value: T) => (refusal ? failed(refusal) : success(value))
  const cubit = new MovementLibraryCubit({
    pauseUpload: async () => {},
    reconcileUploads: async () => {},
    categoryId: 'strength',
    changes,
    movements: {
      list: (_, category, number) => list.call(`${category} ${number}`),
      listCategories: () => answer(categories),
      createCategory: (_, name) => answer({ ...legs, id: name, name, orderId: 2 }),
      renameCategory: (_, id, name) => answer({ ...legs, id, name }),
      deleteCategory: () => answer(undefined),
      create: (_, { name, movementCategoryId }) => answer(movement(name, movementCategoryId ?? '')),
      rename: (_, id, name) => answer({ ...movement(id), name }),
      delete: () => answer(undefined),
      countReferences: () => answer(0),
      setPrimaryAttachment: (_, id) => answer(movement(id)),
      deleteAttachment: (_, id) => answer(movement(id)),
    },
  })
  return {
    cubit,
    list,
    changes,
    refuse: (isRefused: boolean, failure: Failure = new NetworkFailure()) => {
      refusal = isRefused ? failure : null
    },
    shown: () => cubit.state.movements?.map(({ name }) => name) ?? null,
    load: async (names: readonly string[], next: number | null = null) => {
      void cubit.load()
      await new Promise((resolve) => setTimeout(resolve))
      await list.answer(page(names, next))
    },
  }
}

it('shows only the page that was requested last, and takes pages from its cache', async () => {
  const { cubit, list, shown, load } = start()
  await load(['squat'], 2)
  void cubit.turnTo(2)
  void cubit.select('back')
  expect(shown()).toBeNull()
  await list.answer(page(['lunge']))
  expect(shown()).toBeNull()
  await list.answer(page(['row']))
  expect(shown()).toEqual(['row'])
  void cubit.select('legs')
  expect(cubit.state).toMatchObject({ page: 1, hasMore: true, isLoading: false })
  expect(list.calls).toEqual(['legs 1', 'legs 2', 'back 1'])
})

it('repeats a request that has failed, and keeps what it shows until then', async () => {
  const { cubit, list, shown, load, refuse } = start()
  refuse(true)
  await cubit.load()
  expect(cubit.state).toMatchObject({ categories: null, failure: { messageKey: 'errors.network' } })
  refuse(false)
  void cubit.open()
  await load(['squat'], 2)
  void cubit.turnTo(2)
  await list.answer(failed(new NetworkFailure()))
  expect([shown(), cubit.state.page]).toEqual([['squat'], 1])
  void cubit.retry()
  await list.answer(page(['lunge']))
  expect([shown(), cubit.state.page]).toEqual([['lunge'], 2])
})

it('shows a movement that exists already when the coach tries to create it again', async () => {
  const { cubit, list, shown, load, refuse } = start()
  await load(['squat'])
  refuse(true, new ValidationFailure('workout.movement.duplicate'))
  expect(await cubit.create('lunge')).toMatchObject({ ok: false })
  await list.answer(page(['squat', 'lunge']))
  expect(shown()).toEqual(['squat', 'lunge'])
})

it('does not let an answer from before a change undo that change', async () => {
  const { cubit, list, changes, shown, load } = start()
  await load(['squat', 'lunge'])
  void cubit.load()
  await new Promise((resolve) => setTimeout(resolve))
  await cubit.rename(movement('squat'), 'front squat')
  await list.answer(page(['squat', 'lunge']))
  expect(shown()).toEqual(['front squat', 'lunge'])
  await list.answer(page(['front squat', 'lunge']))
  changes.next({ ...movement('lunge'), name: 'long lunge' })
  expect(shown()).toEqual(['front squat', 'long lunge'])
})

it('adds a new movement at the end, and loads the page again when it is full', async () => {
  const { cubit, list, shown, load } = start()
  const names = Array.from({ length: 98 }, (_, index) => `movement ${index}`)
  await load(names)
  await cubit.create('squat')
  expect(shown()?.at(-1)).toBe('squat')
  expect(cubit.state.categories?.[0]?.movementCount).toBe(3)
  expect(list.calls).toHaveLength(1)
  await cubit.create('lunge')
  expect(list.calls).toHaveLength(2)
})

it.each([
  ['another page follows', ['squat', 'lunge'], 2, true],
  ['it was the last one', ['squat'], null, false],
])('removes a movement at once, and reloads the page if needed: %s', async (_, names, next, isReadAnew) => {
  const { cubit, list, shown, load } = start()
  await load(names, next)
  void cubit.delete(movement('squat'))
  await new Promise((resolve) => setTimeout(resolve))
  expect(shown()).toEqual(names.slice(1))
  expect(list.calls).toHaveLength(isReadAnew ? 2 : 1)
})

it('shows the first page when the last movement of a later page was deleted', async () => {
  const { cubit, list, changes, load } = start()
  await load(['lunge'], 2)
  void cubit.turnTo(2)
  await list.answer(page(['squat']))
  void cubit.delete(movement('squat'))
  await new Promise((resolve) => setTimeout(resolve))
  // The upload of the deleted movement was discarded.
  changes.next(null)
  expect(list.calls).toEqual(['legs 1', 'legs 2', 'legs 1', 'legs 1'])
})

it('sorts in a new category and selects it, but selects none after a deletion', async () => {
  const { cubit, list, load } = start()
  await load(['squat'])
  void cubit.createCategory('Arms')
  await new Promise((resolve) => setTimeout(resolve))
  await list.answer(page([]))
  const names = () => cubit.state.categories?.map(({ name }) => name)
  expect([names(), cubit.state.selectedId]).toEqual([['Legs', 'Arms', 'Back'], 'Arms'])
  await cubit.deleteCategory(back)
  expect([names(), cubit.state.selectedId, cubit.state.movements]).toEqual([['Legs', 'Arms'], null, []])
})
