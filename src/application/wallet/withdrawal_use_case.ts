import type { Still, WhileOnScreen } from '@/application/account/while_on_screen'
import { codeOf, ValidationFailure } from '@/core/errors/failure'
import { type Failed, failed, type Result, success } from '@/core/errors/result'
import {
  newPaymentAttempt,
  type PaymentAttempt,
  type PaymentAttemptRepository,
  withdrawalScope,
} from '@/domain/payments/payment_attempt'
import type { Rial } from '@/domain/payments/rial'
import type { FinancialVerificationRepository } from '@/domain/wallet/financial_verification_repository'
import type { WalletBalanceRepository } from '@/domain/wallet/wallet_balance_repository'
import type { WalletFinanceRepository } from '@/domain/wallet/wallet_finance_repository'
import { isActiveWithdrawal, type WalletWithdrawal } from '@/domain/wallet/wallet_withdrawal'

export interface WantedWithdrawal {
  readonly bank: { readonly id: string; readonly version: number }
  readonly amountRial: Rial
  /** The key of the interrupted attempt to send again. The withdrawal fails if this attempt is not stored any more. */
  readonly resumedKey?: string
}

/** `isRecovered`: the service had created the withdrawal already, for an earlier request. */
export interface FoundWithdrawal {
  readonly withdrawal: WalletWithdrawal
  readonly isRecovered: boolean
}

/** What has become of an earlier request whose answer was lost. */
export interface InterruptedWithdrawal {
  readonly found: WalletWithdrawal | null
  /** The request, if the service does not know it: the user can send it again or give it up. */
  readonly unknown: PaymentAttempt | null
}

const nothing: InterruptedWithdrawal = { found: null, unknown: null }

/** If a first request is refused with one of these errors, it has certainly led to no withdrawal, and never will. */
const rejections = new Set([
  'withdrawal_invalid_amount',
  'withdrawal_daily_limit',
  'withdrawal_sale_on_hold',
  'earnings_debt_outstanding',
  'wallet_insufficient_available_balance',
  'financial_verification_required',
  'financial_account_not_eligible',
  'financial_bank_not_found',
  'financial_bank_version_conflict',
  'financial_intent_invalid',
  'financial_verification_unavailable',
  'withdrawal_already_active',
  'wallet_inactive',
  'wallet_financial_unavailable',
])

/**
 * Makes all withdrawals of the application. The key, the amount and the bank account are stored before the first
 * request, and each retry sends them unchanged. A lock keeps out other windows and earlier runs. So there is one
 * withdrawal, whatever interrupts it.
 */
export class WithdrawalUseCase {
  constructor(
    private readonly attempts: PaymentAttemptRepository,
    private readonly finance: WalletFinanceRepository,
    private readonly verification: Pick<FinancialVerificationRepository, 'authorizeWithdrawal'>,
    private readonly balances: Pick<WalletBalanceRepository, 'invalidate'>,
    private readonly whileOnScreen: WhileOnScreen,
  ) {}

  withdraw(accountId: string, wanted: WantedWithdrawal): Promise<Result<FoundWithdrawal>> {
    return this.runAlone(accountId, 'withdraw', async (still) => {
      const stored = await still(this.attempts.read(withdrawalScope))
      if (!stored.ok) return stored
      if (wanted.resumedKey !== undefined && stored.value?.key !== wanted.resumedKey)
        return anotherOneIsOpen()
      if (stored.value === null) return this.send(wanted, null, still)

      const attempt = stored.value
      const found = await still(this.finance.findWithdrawal(attempt.key))
      if (!found.ok) return found
      if (found.value) {
        const isActive = isActiveWithdrawal(found.value)
        if (isActive && !isSame(wanted, found.value.amountRial, found.value.bankAccountId))
          return anotherOneIsOpen()
        // A withdrawal that has ended is returned if the user may not know yet. After that, it makes way for a new one.
        if (isActive || attempt.paymentId === null || wanted.resumedKey !== undefined) {
          const kept = await still(this.keep(attempt, found.value))
          return kept.ok ? success({ withdrawal: found.value, isRecovered: true }) : kept
        }
      } else if (attempt.paymentId === null || isSame(wanted, attempt.amountRial, attempt.resourceId)) {
        return this.send(wanted, attempt, still)
      }
      // The earlier withdrawal has ended, or the service has created it but no longer knows it.
      const cleared = await still(this.attempts.clear(withdrawalScope, attempt.key))
      return cleared.ok ? this.send(wanted, null, still) : cleared
    })
  }

  /** Returns the result of an interrupted request. Locks only if there is one: a crash would leave the lock behind. */
  recover(accountId: string): Promise<Result<InterruptedWithdrawal>> {
    return this.whileOnScreen.run(accountId, { context: 'WithdrawalUseCase.recover' }, async (still) => {
      const stored = await still(this.attempts.read(withdrawalScope))
      if (!stored.ok) return stored
      const isInterrupted = stored.value !== null && stored.value.paymentId === null
      return isInterrupted ? this.attempts.withLock(() => this.findInterrupted(still)) : success(nothing)
    })
  }

  /**
   * Drops a request that has never reached the service. If the service knows it after all, returns its withdrawal,
   * which can be cancelled.
   */
  giveUp(accountId: string, key: string): Promise<Result<InterruptedWithdrawal>> {
    return this.runAlone(accountId, 'giveUp', async (still) => {
      const interrupted = await this.findInterrupted(still)
      if (!interrupted.ok || interrupted.value.unknown?.key !== key) return interrupted
      const cleared = await still(this.attempts.clear(withdrawalScope, key))
      return cleared.ok ? success(nothing) : cleared
    })
  }

  cancel(accountId: string, withdrawal: WalletWithdrawal): Promise<Result<void>> {
    return this.whileOnScreen.run(accountId, { context: 'WithdrawalUseCase.cancel' }, (still) =>
      still(this.changingBalance(this.finance.cancelWithdrawal(withdrawal))),
    )
  }

  private async send(
    { bank, amountRial }: WantedWithdrawal,
    earlier: PaymentAttempt | null,
    still: Still,
  ): Promise<Result<FoundWithdrawal>> {
    const own = newPaymentAttempt({ amountRial, resourceId: bank.id })
    const claimed = earlier ? success(earlier) : await still(this.attempts.claim(withdrawalScope, own))
    if (!claimed.ok) return claimed
    const attempt = claimed.value
    if (!isSame({ bank, amountRial }, attempt.amountRial, attempt.resourceId)) return anotherOneIsOpen()

    const order = { amountRial, idempotencyKey: attempt.key }
    const authorized = await still(this.verification.authorizeWithdrawal(bank, order))
    const isForBank =
      authorized.ok &&
      authorized.value.bankAccountId === bank.id &&
      authorized.value.bankVersion === bank.version
    if (authorized.ok && isForBank) {
      const locked = await still(this.attempts.refreshLock())
      if (!locked.ok) return locked
      const created = await still(
        this.changingBalance(this.finance.createWithdrawal(authorized.value, order)),
      )
      if (created.ok) {
        const kept = await still(this.keep(attempt, created.value))
        return kept.ok ? success({ withdrawal: created.value, isRecovered: false }) : kept
      }
      return this.refuse(created, attempt, attempt.key === own.key, still)
    }
    const refusal = authorized.ok
      ? failed(ValidationFailure.fromCode('financial_bank_version_conflict'))
      : authorized
    return this.refuse(refusal, attempt, attempt.key === own.key, still)
  }

  /**
   * Drops the attempt if it has certainly led to no withdrawal; in case of doubt, it stays. A refusal alone is no
   * proof: the service may refuse a retry because the first request was successful.
   */
  private async refuse(
    refusal: Failed,
    attempt: PaymentAttempt,
    isNew: boolean,
    still: Still,
  ): Promise<Result<FoundWithdrawal>> {
    const code = codeOf(refusal.failure)
    const isCertain = code === 'withdrawal_policy_missing' || (isNew && code !== null && rejections.has(code))
    const found = isCertain ? await still(this.finance.findWithdrawal(attempt.key)) : refusal
    if (!found.ok) return refusal
    if (found.value === null) {
      await still(this.attempts.clear(withdrawalScope, attempt.key))
      return refusal
    }
    const kept = await still(this.keep(attempt, found.value))
    return kept.ok ? success({ withdrawal: found.value, isRecovered: true }) : kept
  }

  private async findInterrupted(still: Still): Promise<Result<InterruptedWithdrawal>> {
    const stored = await still(this.attempts.read(withdrawalScope))
    if (!stored.ok) return stored
    if (stored.value === null || stored.value.paymentId !== null) return success(nothing)
    const found = await still(this.finance.findWithdrawal(stored.value.key))
    if (!found.ok) return found
    if (found.value === null) return success({ found: null, unknown: stored.value })
    const kept = await still(this.keep(stored.value, found.value))
    return kept.ok ? success({ found: found.value, unknown: null }) : kept
  }

  /** Stores with the attempt which withdrawal it led to. Fails if the withdrawal has another amount or bank account. */
  private async keep(attempt: PaymentAttempt, withdrawal: WalletWithdrawal): Promise<Result<void>> {
    const { id: paymentId, amountRial, bankAccountId: resourceId } = withdrawal
    if (
      (attempt.amountRial !== null && attempt.amountRial !== amountRial) ||
      (attempt.resourceId !== null && attempt.resourceId !== resourceId)
    )
      return anotherOneIsOpen()
    if (attempt.paymentId !== null) return success()
    return this.attempts.save(withdrawalScope, { ...attempt, paymentId, amountRial, resourceId })
  }

  /** Drops the cached balance even if the request has failed, because it may have been carried out. */
  private async changingBalance<T>(request: Promise<Result<T>>): Promise<Result<T>> {
    const answer = await request
    await this.balances.invalidate()
    return answer
  }

  private runAlone<T>(accountId: string, operation: string, work: (still: Still) => Promise<Result<T>>) {
    return this.whileOnScreen.run(accountId, { context: `WithdrawalUseCase.${operation}` }, (still) =>
      this.attempts.withLock(() => work(still)),
    )
  }
}

const isSame = (
  wanted: Pick<WantedWithdrawal, 'bank' | 'amountRial'>,
  amountRial: Rial | null,
  bankAccountId: string | null,
): boolean => wanted.amountRial === amountRial && wanted.bank.id === bankAccountId

const anotherOneIsOpen = () => failed(new ValidationFailure('financial.pending_attempt'))
