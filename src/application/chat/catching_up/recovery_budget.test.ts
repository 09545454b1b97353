import { expect, it } from 'vitest'
import { RecoveryBudget, type RecoveryShare } from './recovery_budget'

it('runs four usual requests at a time and a large one alone, in the order of the calls', async () => {
  const budget = new RecoveryBudget()
  const running = new Map<string, () => void>()
  const use = (name: string, share: RecoveryShare = 'usual') =>
    budget.use(share, () => new Promise<void>((resolve) => running.set(name, resolve)))
  const finish = async (...names: string[]) => {
    for (const name of names) {
      running.get(name)?.()
      running.delete(name)
    }
    await expect.poll(() => running.size).toBeGreaterThan(0)
    return [...running.keys()]
  }
  const all = [...['1', '2', '3', '4', '5'].map((name) => use(name)), use('large', 'whole'), use('6')]
  expect(await finish()).toEqual(['1', '2', '3', '4'])
  expect(await finish('1', '2')).toEqual(['3', '4', '5'])
  expect(await finish('3', '4', '5')).toEqual(['large'])
  expect(await finish('large')).toEqual(['6'])
  running.get('6')?.()
  await Promise.all(all)
})
