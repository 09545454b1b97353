import type { Still, WhileOnScreen } from '@/application/account/while_on_screen'
import type { PaymentUseCase } from '@/application/payments/payment_use_case'
import { codeOf, ValidationFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import {
  newPaymentAttempt,
  type PaymentAttempt,
  type PaymentAttemptRepository,
} from '@/domain/payments/payment_attempt'
import type { PaymentSnapshot } from '@/domain/payments/payment_snapshot'
import type { FinancialVerificationRepository } from '@/domain/wallet/financial_verification_repository'
import {
  type FinancialVerificationRequest,
  isInProgress,
  kindOf,
  type VerificationTarget,
} from '@/domain/wallet/financial_verification_request'
import { verificationScope } from '@/domain/wallet/verification_scope'
import type { WalletFinanceRepository } from '@/domain/wallet/wallet_finance_repository'

/** Verifies IDs and bank accounts. Inquiries cost money, so each is made and paid for once, whatever interrupts it. */
export class VerificationUseCase {
  constructor(
    private readonly attempts: PaymentAttemptRepository,
    private readonly verification: Pick<FinancialVerificationRepository, 'findRequest' | 'createRequest'>,
    private readonly finance: Pick<WalletFinanceRepository, 'isFeePaid'>,
    private readonly payments: Pick<PaymentUseCase, 'pay'>,
    private readonly whileOnScreen: WhileOnScreen,
  ) {}

  /** Returns the request that verifies the target: the one in progress, or a new one. */
  prepare(accountId: string, target: VerificationTarget): Promise<Result<FinancialVerificationRequest>> {
    const scope = `financial:verification:${kindOf(target)}:${target.bank?.id ?? 'identity'}`
    return this.whileOnScreen.run(accountId, { context: 'VerificationUseCase.prepare' }, async (still) => {
      const known = await this.findOpenAttempt(scope, still)
      if (!known.ok) return known
      const claimed = known.value
        ? success(known.value)
        : await still(this.attempts.claim(scope, newPaymentAttempt()))
      if (!claimed.ok) return claimed
      const attempt = claimed.value
      const request = await still(this.verification.createRequest(target, attempt.key))
      if (!request.ok) {
        // The key was used for a request about older details. The next attempt needs a new key.
        if (codeOf(request.failure) === 'financial_idempotency_conflict')
          await still(this.attempts.clear(scope, attempt.key))
        return request
      }
      const saved = await still(this.attempts.save(scope, { ...attempt, paymentId: request.value.id }))
      return saved.ok ? request : saved
    })
  }

  /** Pays the fee of the request. Returns null if it has been paid already. */
  pay(
    accountId: string,
    request: FinancialVerificationRequest,
    isWanted?: () => boolean,
  ): Promise<Result<PaymentSnapshot | null>> {
    const options = { context: 'VerificationUseCase.pay', isWanted }
    return this.whileOnScreen.run<PaymentSnapshot | null>(accountId, options, async (still) => {
      const isPaid = await still(this.finance.isFeePaid(request.id))
      if (!isPaid.ok) return isPaid
      if (isPaid.value) return success(null)
      const { paymentIntent } = request
      if (paymentIntent === null) return failed(new ValidationFailure('financial.payment_expired'))
      const scope = verificationScope(request)
      return this.payments.pay(accountId, {
        scope,
        createIntent: async () => success(paymentIntent),
        isWanted,
      })
    })
  }

  /** Returns the scope's attempt if its request is still open. Otherwise removes it, so that a new one can begin. */
  private async findOpenAttempt(scope: string, still: Still): Promise<Result<PaymentAttempt | null>> {
    const stored = await still(this.attempts.read(scope))
    if (!stored.ok || stored.value === null) return stored
    const found = await still(this.verification.findRequest(stored.value.key))
    if (!found.ok) return found
    // A request also counts as ended if the service has created it, but no longer knows it.
    const isOpen = found.value
      ? isInProgress(found.value) && found.value.status !== 'RefundPending'
      : stored.value.paymentId === null
    if (isOpen) return stored
    const cleared = await still(this.attempts.clear(scope, stored.value.key))
    return cleared.ok ? success(null) : cleared
  }
}
