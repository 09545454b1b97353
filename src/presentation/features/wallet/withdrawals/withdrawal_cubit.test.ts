import { expect, it } from 'vitest'
import type { InterruptedWithdrawal } from '@/application/wallet/withdrawal_use_case'
import { NetworkFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import { rial } from '@/domain/payments/rial'
import type { WalletWithdrawal } from '@/domain/wallet/wallet_withdrawal'
import { WithdrawalCubit } from './withdrawal_cubit'

const found: WalletWithdrawal = {
  id: 'w1',
  status: 'Requested',
  version: '1',
  maskedIban: 'IR**1',
  bankAccountId: 'b1',
  amountRial: rial(1),
  createdAtUtc: new Date(0),
  bankReference: null,
  audit: [],
}

/** Creates a cubit whose requests all fail, except for `recover`. */
function open(recover: () => Promise<Result<InterruptedWithdrawal>>) {
  const nothing = async () => failed(new NetworkFailure())
  return new WithdrawalCubit({
    accountId: 'a',
    useCase: { withdraw: nothing, giveUp: nothing, recover },
    verification: { getIdentity: nothing, getBanks: nothing },
    finance: { getPolicy: nothing, getWithdrawal: nothing },
    balances: { read: nothing },
  })
}

it('shows a recovered withdrawal until the user has seen it, even if the page loads twice', async () => {
  const recoveries: ((answer: Result<InterruptedWithdrawal>) => void)[] = []
  const cubit = open(() => new Promise((answer) => void recoveries.push(answer)))
  const loads = [cubit.load(), cubit.load()]
  // The page ignores the first answer, because it has asked again. But only this answer contains the withdrawal.
  recoveries[0]?.(success({ found, unknown: null }))
  await loads[0]
  recoveries[1]?.(success({ found: null, unknown: null }))
  await loads[1]
  expect(cubit.state.known.interrupted).toEqual({ found, unknown: null })
  cubit.acknowledge()
  expect(cubit.state.known.interrupted).toEqual({ found: null, unknown: null })
})

it('treats interrupted requests as unknown after a lost answer, until it has asked again', async () => {
  const none: InterruptedWithdrawal = { found: null, unknown: null }
  const answers: Result<InterruptedWithdrawal>[] = [
    success(none),
    failed(new NetworkFailure()),
    success(none),
  ]
  const cubit = open(async () => answers.shift() ?? success(none))
  await cubit.load()
  await cubit.withdraw({ bank: { id: 'b1', version: 1 }, amountRial: rial(1) })
  expect(cubit.state.known.interrupted).toBeUndefined()
  await cubit.load()
  expect(cubit.state.known.interrupted).toEqual(none)
})
