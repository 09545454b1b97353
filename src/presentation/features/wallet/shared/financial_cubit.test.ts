import { expect, it } from 'vitest'
import { NetworkFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import { FinancialCubit } from './financial_cubit'

/** A page whose requests wait until the test answers them, in any order. */
class TestCubit extends FinancialCubit<{ one: number; other: number }> {
  readonly asked: { part: string; answer: (value: Result<number>) => Promise<void> }[] = []

  protected readonly parts = { one: () => this.ask('one'), other: () => this.ask('other') }

  readonly change = () => this.act(() => this.ask('change'))

  private ask(part: string): Promise<Result<number>> {
    return new Promise((resolve) => {
      const answer = async (value: Result<number>) => {
        resolve(value)
        await new Promise((done) => setTimeout(done))
      }
      this.asked.push({ part, answer })
    })
  }
}

const broken = failed(new NetworkFailure())

it('keeps the old value of a part that cannot be loaded, and updates the others', async () => {
  const cubit = new TestCubit()
  void cubit.load()
  await cubit.asked[1]?.answer(success(2))
  expect(cubit.state).toMatchObject({ known: { other: 2 }, isLoading: true, isLoaded: false })
  await cubit.asked[0]?.answer(success(1))
  void cubit.load()
  await cubit.asked[2]?.answer(broken)
  await cubit.asked[3]?.answer(success(4))
  expect(cubit.state).toMatchObject({
    known: { one: 1, other: 4 },
    isLoading: false,
    failure: broken.failure,
  })
})

it('runs one action at a time, and ignores answers to requests that were sent before it', async () => {
  const cubit = new TestCubit()
  const heard: string[] = []
  cubit.effects.subscribe(({ messageKey }) => heard.push(messageKey))
  void cubit.load()
  const changed = cubit.change()
  expect(await cubit.change()).toBeNull()
  await cubit.asked[0]?.answer(success(1))
  expect(cubit.state).toMatchObject({ known: {}, isBusy: true })
  await cubit.asked[2]?.answer(success(5))
  expect(cubit.asked.map(({ part }) => part)).toEqual(['one', 'other', 'change', 'one', 'other'])
  for (const late of [4, 3, 1]) await cubit.asked[late]?.answer(success(late * 10))
  expect([await changed, cubit.state.known, cubit.state.isBusy]).toEqual([5, { one: 30, other: 40 }, false])

  const refused = cubit.change()
  await cubit.asked[5]?.answer(broken)
  for (const late of [6, 7]) await cubit.asked[late]?.answer(success(late))
  expect([await refused, heard]).toEqual([null, [broken.failure.messageKey]])
})
