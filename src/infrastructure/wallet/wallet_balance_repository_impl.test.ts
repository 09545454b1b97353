import { beforeEach, expect, it } from 'vitest'
import { AccountContext } from '@/core/context/account_context'
import { DefaultGuard } from '@/core/errors/default_guard'
import { rial } from '@/domain/payments/rial'
import type { WalletBalance } from '@/domain/wallet/wallet_balance'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import { UserSettingDao } from '@/infrastructure/settings/user_setting_dao'
import { WalletBalanceRepositoryImpl } from './wallet_balance_repository_impl'

const balanceOf = (available: number): WalletBalance => ({
  availableRial: rial(available),
  pendingRial: rial(30),
  reservedRial: rial(20),
  debtRial: rial(0),
})

let now: number
let asked: ((balance: WalletBalance) => void)[]
let shown: (number | null)[]
let balances: WalletBalanceRepositoryImpl
let otherWindow: WalletBalanceRepositoryImpl
const accounts = { currentUserId: 'a' }

beforeEach(() => {
  now = 1_000_000
  asked = []
  shown = []
  const database = openMemoryAppDatabase()
  const getBalance = () => new Promise<WalletBalance>((answer) => void asked.push(answer))
  const guard = new DefaultGuard({ capture: () => {} })
  const openWindow = () =>
    new WalletBalanceRepositoryImpl(
      database,
      new UserSettingDao(database),
      { getBalance },
      accounts,
      { now: () => now },
      guard,
    )
  balances = openWindow()
  otherWindow = openWindow()
  accounts.currentUserId = 'a'
  AccountContext.run('a', () => balances.watch()).subscribe((balance) =>
    shown.push(balance?.availableRial ?? null),
  )
})

const read = (options?: { isForced?: boolean }) => AccountContext.run('a', () => balances.read(options))
const invalidate = () => AccountContext.run('a', () => balances.invalidate())
const answer = async (question: number, available: number) => {
  await expect.poll(() => asked.length).toBeGreaterThan(question)
  asked[question]?.(balanceOf(available))
}

it('the stored balance is valid for a minute, even with pending earnings', async () => {
  const both = [read(), read()]
  await answer(0, 100)
  for (const balance of await Promise.all(both)) expect(balance).toMatchObject({ value: balanceOf(100) })
  now += 59_999
  expect(await read()).toMatchObject({ value: balanceOf(100) })
  for (const later of [1, -100_000]) {
    now += later
    const next = read()
    await answer(asked.length, 200)
    expect(await next).toMatchObject({ value: balanceOf(200) })
  }
  expect(asked).toHaveLength(3)
})

it('an answer that is outdated is not stored, and its caller gets the newer one', async () => {
  const first = read()
  await answer(0, 100)
  await first
  const overtaken = read({ isForced: true })
  await expect.poll(() => asked.length).toBe(2)
  await invalidate()
  await answer(1, 200)
  await answer(2, 300)
  expect(await overtaken).toMatchObject({ value: balanceOf(300) })

  now += 60_000
  const [usual, forced] = [read(), read({ isForced: true })]
  await expect.poll(() => asked.length).toBe(5)
  await answer(4, 500)
  await answer(3, 400)
  for (const balance of await Promise.all([usual, forced]))
    expect(balance).toMatchObject({ value: balanceOf(500) })
  expect(shown.filter((balance, index) => balance !== shown[index - 1])).toEqual([null, 100, 300, 500])
})

it('two windows that ask at the same time do not repeat each other’s requests without end', async () => {
  const here = read({ isForced: true })
  await expect.poll(() => asked.length).toBe(1)
  const there = AccountContext.run('a', () => otherWindow.read({ isForced: true }))
  await expect.poll(() => asked.length).toBe(2)
  await answer(0, 100)
  await expect.poll(() => asked.length).toBe(3)
  await answer(1, 100)
  await answer(2, 100)
  for (const balance of await Promise.all([here, there]))
    expect(balance).toMatchObject({ value: balanceOf(100) })
  expect(asked).toHaveLength(3)
})

it('an answer does not replace one that another window has stored since the request', async () => {
  const slow = read()
  await expect.poll(() => asked.length).toBe(1)
  const there = AccountContext.run('a', () => otherWindow.read())
  await answer(1, 500)
  await there
  await answer(0, 100)
  expect(await slow).toMatchObject({ value: balanceOf(500) })
  expect(await read()).toMatchObject({ value: balanceOf(500) })
  expect(asked).toHaveLength(2)
})

it('nothing is stored for an account that is not on screen any more', async () => {
  const late = read()
  await expect.poll(() => asked.length).toBe(1)
  accounts.currentUserId = 'b'
  await answer(0, 100)
  expect((await late).ok).toBe(false)
  expect(shown).toEqual([null])
})
