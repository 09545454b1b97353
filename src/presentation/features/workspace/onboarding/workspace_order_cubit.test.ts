import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { NetworkFailure, ValidationFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import { sampleCategory, sampleOrder } from '@/domain/test/sample_workspaces'
import type {
  WorkspaceOrder,
  WorkspacePricingPreview,
  WorkspaceRequestParams,
} from '@/domain/workspace/workspace_order'
import { WorkspaceOrderCubit, type WorkspaceOrderEffect } from './workspace_order_cubit'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** Opens the choice of sports. Requests for prices and orders wait until the test answers them. */
async function open(categoryId?: string) {
  const priced: {
    request: WorkspaceRequestParams
    answer: (answer: Result<WorkspacePricingPreview>) => void
  }[] = []
  const ordered: { request: WorkspaceRequestParams; answer: (answer: Result<WorkspaceOrder>) => void }[] = []
  const onOrdered = vi.fn()
  const effects: WorkspaceOrderEffect[] = []
  const cubit = new WorkspaceOrderCubit({
    orders: {
      getCategoryTree: async () =>
        success([
          sampleCategory('sports', { children: [sampleCategory('run'), sampleCategory('swim')] }),
          sampleCategory('chess'),
        ]),
      previewPricing: (request) => new Promise((answer) => priced.push({ request, answer })),
      createRequest: (request) => new Promise((answer) => ordered.push({ request, answer })),
    },
    role: 'member',
    categoryId,
    onOrdered,
  })
  cubit.effects.subscribe((effect) => effects.push(effect))
  await cubit.loadCategories()
  const answer = async <T>(asked: { answer: (answer: T) => void } | undefined, value: T) => {
    asked?.answer(value)
    await vi.advanceTimersByTimeAsync(0)
  }
  return { cubit, priced, ordered, onOrdered, effects, answer }
}

const price = (quoteToken: string, billingPeriod = 1) =>
  success<WorkspacePricingPreview>({
    quoteToken,
    role: 'member',
    billingPeriod,
    originalAmount: 10,
    finalAmount: 10,
    currency: 'IRT',
    requiresPayment: true,
    items: [],
    appliedRules: [],
  })

const order = success(sampleOrder())

it('keeps only choices below the same top category', async () => {
  const { cubit } = await open('swim')
  expect(cubit.state).toMatchObject({ rootCategoryId: 'sports', selectedCategoryIds: ['swim'] })
  cubit.toggle('sports', 'run')
  expect(cubit.state.selectedCategoryIds).toEqual(['swim', 'run'])
  cubit.toggle('chess', 'chess')
  expect(cubit.state.selectedCategoryIds).toEqual(['chess'])
  cubit.toggle('chess', 'chess')
  await cubit.askPrice()
  expect(cubit.state).toMatchObject({ selectedCategoryIds: [], progress: 'choosing' })
})

it('asks for the price after a pause, and ignores answers for earlier choices', async () => {
  const { cubit, priced, answer } = await open('run')
  void cubit.askPrice()
  cubit.writeDiscountCode('AB')
  await vi.advanceTimersByTimeAsync(399)
  cubit.writeDiscountCode(' ABC ')
  await vi.advanceTimersByTimeAsync(399)
  await answer(priced[0], price('old'))
  expect([priced.length, cubit.state.price]).toEqual([1, null])
  await vi.advanceTimersByTimeAsync(1)
  await answer(priced[1], price('new'))
  expect(priced[1]?.request.discountCode).toBe('ABC')
  expect(cubit.state.price?.quoteToken).toBe('new')
})

it('places one order, even if the answer was lost and the user tries again', async () => {
  const { cubit, priced, ordered, answer, effects, onOrdered } = await open('run')
  void cubit.order()
  void cubit.askPrice()
  await answer(priced[0], price('q1'))
  void cubit.order()
  void cubit.order()
  await answer(ordered[0], failed(new NetworkFailure()))
  expect([ordered.length, cubit.state.price?.quoteToken]).toEqual([1, 'q1'])
  void cubit.order()
  await answer(ordered[1], order)
  void cubit.order()
  expect(ordered.map(({ request }) => request.idempotencyKey)).toEqual(
    Array(2).fill(priced[0]?.request.idempotencyKey),
  )
  expect(effects).toEqual([{ refused: new NetworkFailure() }, { ordered: order.value }])
  // Also called after the first attempt: the order may have been placed, although the answer was lost.
  expect(onOrdered).toHaveBeenCalledTimes(2)
})

it('shows a changed price before the user can order again', async () => {
  const { cubit, priced, ordered, answer } = await open('run')
  void cubit.askPrice()
  await answer(priced[0], price('q1'))
  void cubit.order()
  await answer(ordered[0], failed(ValidationFailure.fromCode('workspace.pricing_changed')))
  expect(cubit.state).toMatchObject({ price: null, progress: 'pricing' })
  void cubit.order()
  await answer(priced[1], price('q2'))
  void cubit.order()
  expect(ordered.map(({ request }) => request.expectedQuoteToken)).toEqual(['q1', 'q2'])
  expect(ordered[1]?.request.idempotencyKey).toBe(ordered[0]?.request.idempotencyKey)
})

it('reports an order even if its page was closed meanwhile', async () => {
  const { cubit, priced, ordered, answer, onOrdered, effects } = await open('run')
  void cubit.askPrice()
  await answer(priced[0], price('q1'))
  void cubit.order()
  cubit.close()
  await answer(ordered[0], order)
  expect([onOrdered.mock.calls.length, effects]).toEqual([1, []])
})
