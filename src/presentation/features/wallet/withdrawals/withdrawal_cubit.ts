import type {
  FoundWithdrawal,
  InterruptedWithdrawal,
  WantedWithdrawal,
  WithdrawalUseCase,
} from '@/application/wallet/withdrawal_use_case'
import { codeOf } from '@/core/errors/failure'
import { mapResult, type Result, success } from '@/core/errors/result'
import type { FinancialBankAccount } from '@/domain/wallet/financial_bank_account'
import type { FinancialIdentityStatus } from '@/domain/wallet/financial_identity'
import type { FinancialVerificationRepository } from '@/domain/wallet/financial_verification_repository'
import type { WalletBalance } from '@/domain/wallet/wallet_balance'
import type { WalletBalanceRepository } from '@/domain/wallet/wallet_balance_repository'
import type { WalletFinanceRepository } from '@/domain/wallet/wallet_finance_repository'
import type { WalletWithdrawal, WithdrawalPolicy } from '@/domain/wallet/wallet_withdrawal'
import { FinancialCubit } from '../shared/financial_cubit'

interface WithdrawalKnown {
  readonly identity: FinancialIdentityStatus
  readonly banks: readonly FinancialBankAccount[]
  readonly balance: WalletBalance
  /** `active`: the withdrawal in progress. There can be only one at a time. */
  readonly policy: WithdrawalPolicy & { readonly active: WalletWithdrawal | null }
  readonly interrupted: InterruptedWithdrawal
}

interface Services {
  accountId: string
  useCase: Pick<WithdrawalUseCase, 'withdraw' | 'recover' | 'giveUp'>
  /** The requests of these three repositories are sent on behalf of the account. */
  verification: Pick<FinancialVerificationRepository, 'getIdentity' | 'getBanks'>
  finance: Pick<WalletFinanceRepository, 'getPolicy' | 'getWithdrawal'>
  balances: Pick<WalletBalanceRepository, 'read'>
}

/** Makes a withdrawal. Loads everything on which it depends, such as the balance, the limits and the bank accounts. */
export class WithdrawalCubit extends FinancialCubit<WithdrawalKnown> {
  /** The withdrawal of an earlier request whose answer was lost, until the user has seen it. */
  private recovered: WalletWithdrawal | null = null

  constructor(private readonly services: Services) {
    super()
  }

  protected readonly parts = {
    identity: () => this.services.verification.getIdentity(),
    banks: () => this.services.verification.getBanks(),
    balance: () => this.services.balances.read({ isForced: this.state.isLoaded }),
    policy: () => this.readPolicy(),
    interrupted: () => this.keepRecovered(this.services.useCase.recover(this.services.accountId)),
  }

  /** Whether another window, or an application that was killed, may still be sending a withdrawal. */
  get isLocked(): boolean {
    const { failure } = this.state
    return failure !== null && codeOf(failure) === 'payment.operation_in_progress'
  }

  readonly withdraw = (wanted: WantedWithdrawal): Promise<FoundWithdrawal | null> =>
    this.act(async () => {
      const result = await this.services.useCase.withdraw(this.services.accountId, wanted)
      if (result.ok) this.recovered = result.value.isRecovered ? result.value.withdrawal : null
      // The request may have been successful: `interrupted` is unknown until it has been loaded again.
      else if (wanted.resumedKey === undefined) this.know({ interrupted: undefined })
      return result
    })

  readonly giveUp = async (key: string): Promise<void> => {
    const { accountId, useCase } = this.services
    await this.act(() => this.keepRecovered(useCase.giveUp(accountId, key)))
  }

  /** Called when the user has seen the recovered withdrawal, so that it is not shown again. */
  readonly acknowledge = (): void => {
    this.recovered = null
    const { interrupted } = this.state.known
    if (interrupted) this.know({ interrupted: { ...interrupted, found: null } })
  }

  private async readPolicy(): Promise<Result<WithdrawalKnown['policy']>> {
    const { finance } = this.services
    const policy = await finance.getPolicy()
    if (!policy.ok) return policy
    const { activeWithdrawalId: id } = policy.value
    const active = id === null ? success(null) : await finance.getWithdrawal(id)
    return mapResult(active, (withdrawal) => ({ ...policy.value, active: withdrawal }))
  }

  /** Keeps a recovered withdrawal: it is returned only once, but the page may load again before the user sees it. */
  private async keepRecovered(
    request: Promise<Result<InterruptedWithdrawal>>,
  ): Promise<Result<InterruptedWithdrawal>> {
    return mapResult(await request, ({ found, unknown }) => {
      this.recovered = found ?? this.recovered
      return { found: this.recovered, unknown }
    })
  }
}
