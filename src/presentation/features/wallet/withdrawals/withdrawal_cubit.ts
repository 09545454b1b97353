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
  /** With the withdrawal under way, which leaves no room for another. */
  readonly policy: WithdrawalPolicy & { readonly active: WalletWithdrawal | null }
  readonly interrupted: InterruptedWithdrawal
}

interface Services {
  accountId: string
  useCase: Pick<WithdrawalUseCase, 'withdraw' | 'recover' | 'giveUp'>
  /** These are asked on behalf of the account. */
  verification: Pick<FinancialVerificationRepository, 'getIdentity' | 'getBanks'>
  finance: Pick<WalletFinanceRepository, 'getPolicy' | 'getWithdrawal'>
  balances: Pick<WalletBalanceRepository, 'read'>
}

/** Everything that decides whether, how much and whereto the user can withdraw. */
export class WithdrawalCubit extends FinancialCubit<WithdrawalKnown> {
  /** From an earlier request, until the user has seen it. */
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

  /** Another window, or an application that was killed, may still be sending a withdrawal. */
  get isLocked(): boolean {
    const { failure } = this.state
    return failure !== null && codeOf(failure) === 'payment.operation_in_progress'
  }

  readonly withdraw = (wanted: WantedWithdrawal): Promise<FoundWithdrawal | null> =>
    this.act(async () => {
      const result = await this.services.useCase.withdraw(this.services.accountId, wanted)
      if (result.ok) this.recovered = result.value.isRecovered ? result.value.withdrawal : null
      // Until that is read, nobody knows what has come of it.
      else if (wanted.resumedKey === undefined) this.know({ interrupted: undefined })
      return result
    })

  readonly giveUp = async (key: string): Promise<void> => {
    const { accountId, useCase } = this.services
    await this.act(() => this.keepRecovered(useCase.giveUp(accountId, key)))
  }

  /** The user has seen what became of the earlier request. */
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

  /** What is found is told only once, but the page may ask again before it is seen. */
  private async keepRecovered(
    request: Promise<Result<InterruptedWithdrawal>>,
  ): Promise<Result<InterruptedWithdrawal>> {
    return mapResult(await request, ({ found, unknown }) => {
      this.recovered = found ?? this.recovered
      return { found: this.recovered, unknown }
    })
  }
}
