import type { Still, WhileOnScreen } from '@/application/account/while_on_screen'
import type { ExternalLinkService } from '@/application/device/external_link_service'
import { codeOf, type Failure, ValidationFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import {
  newPaymentAttempt,
  type PaymentAttempt,
  type PaymentAttemptRepository,
} from '@/domain/payments/payment_attempt'
import type { PaymentRepository } from '@/domain/payments/payment_repository'
import { hasFailed, type PaymentSnapshot } from '@/domain/payments/payment_snapshot'
import type { PaymentReturn } from './payment_return'

/** Identifies what is paid for: the kind of order, and its id at the service that manages it. */
export type PaymentScope = `${'workspace' | 'workout' | 'verification'}:${string}`

export interface PayParams {
  readonly scope: PaymentScope
  /** Returns the payment intent, which comes from the service that manages the order. `pay` returns its failure. */
  readonly createIntent: () => Promise<Result<string>>
  /**
   * Returns whether the user is still on the page where they wanted to pay. Called after each wait, because the payment
   * page replaces the application.
   */
  readonly isWanted?: () => boolean
}

/**
 * Makes all payments of the application. Each step is stored before the next one begins, so a new attempt after any
 * interruption continues the same payment. Another one is created only if the earlier one has certainly failed or no
 * longer exists.
 */
export class PaymentUseCase {
  constructor(
    private readonly payments: PaymentRepository,
    private readonly attempts: PaymentAttemptRepository,
    /** Opens payment pages in place of the application. */
    private readonly links: ExternalLinkService,
    private readonly paymentReturn: Pick<PaymentReturn, 'expect' | 'forget'>,
    private readonly whileOnScreen: WhileOnScreen,
  ) {}

  /**
   * Pays for an order, or continues its payment. If the payment awaits its gateway, the payment page replaces the
   * application. Otherwise no page opens, and the caller has to show the payment's state.
   */
  pay(accountId: string, params: PayParams): Promise<Result<PaymentSnapshot>> {
    const { scope, createIntent, isWanted } = params
    return this.run(accountId, 'pay', isWanted, async (still, isCurrent) => {
      const open = async (payment: PaymentSnapshot, attempt: PaymentAttempt) => {
        const found = await this.findPage(withAmount(payment, attempt), attempt, still)
        return found.ok ? this.open(found.value, { accountId, scope }, still, isCurrent) : found
      }

      const known = await this.findAttempt(scope, still)
      if (!known.ok) return known
      if (known.value?.paymentId) {
        const payment = await still(this.payments.check(known.value.paymentId))
        if (!payment.ok && !(await still(this.isForgotten(payment.failure, known.value)))) return payment
        if (payment.ok && !hasFailed(payment.value)) return open(payment.value, known.value)
        const cleared = await still(this.attempts.clear(scope, known.value.key))
        // The stored attempt has changed meanwhile, for example in another window: begins again with the present one.
        if (!cleared.ok && codeOf(cleared.failure) === 'payment.attempt_changed')
          return this.pay(accountId, params)
        if (!cleared.ok) return cleared
      }

      const claimed = await still(this.attempts.claim(scope, newPaymentAttempt()))
      if (!claimed.ok) return claimed
      const attempt = claimed.value
      const intent = await still(createIntent())
      if (!intent.ok) return intent
      const payment = await still(
        this.payments.create({ paymentIntent: intent.value, idempotencyKey: attempt.key }),
      )
      if (!payment.ok) return payment
      const saved = await still(this.keep(scope, attempt, payment.value))
      return saved.ok ? open(payment.value, attempt) : saved
    })
  }

  /** Returns the present state of the scope's payment; null if there is none. */
  recover(
    accountId: string,
    scope: PaymentScope,
    options?: { asksGateway?: boolean },
  ): Promise<Result<PaymentSnapshot | null>> {
    return this.run<PaymentSnapshot | null>(accountId, 'recover', undefined, async (still) => {
      const known = await this.findAttempt(scope, still)
      if (!known.ok) return known
      const attempt = known.value
      if (!attempt?.paymentId) return success(null)
      const payment = await still(this.ask(attempt.paymentId, options))
      return payment.ok ? success(withAmount(payment.value, attempt)) : payment
    })
  }

  /** Returns the present state of a payment. `asksGateway`: makes the service ask the payment gateway first. */
  check(
    accountId: string,
    paymentId: string,
    options?: { asksGateway?: boolean },
  ): Promise<Result<PaymentSnapshot>> {
    return this.run(accountId, 'check', undefined, (still) => still(this.ask(paymentId, options)))
  }

  private ask(paymentId: string, { asksGateway = true } = {}): Promise<Result<PaymentSnapshot>> {
    return asksGateway ? this.payments.check(paymentId) : this.payments.read(paymentId)
  }

  /** Whether the service knows neither the payment nor its key any more. Such an attempt could never be completed. */
  private async isForgotten(failure: Failure, { key }: PaymentAttempt): Promise<boolean> {
    if (codeOf(failure) !== 'payment.not_found') return false
    const found = await this.payments.findByKey(key)
    return found.ok && found.value === null
  }

  /**
   * Returns the scope's stored attempt. If the answer to the creation of its payment was lost, the payment is found by
   * its key. Fails unless the service answers clearly, because the user might otherwise pay twice.
   */
  private async findAttempt(scope: PaymentScope, still: Still): Promise<Result<PaymentAttempt | null>> {
    const stored = await still(this.attempts.read(scope))
    if (!stored.ok || stored.value === null || stored.value.paymentId !== null) return stored
    const payment = await still(this.payments.findByKey(stored.value.key))
    if (!payment.ok) return payment
    return payment.value ? still(this.keep(scope, stored.value, payment.value)) : stored
  }

  private async keep(
    scope: PaymentScope,
    attempt: PaymentAttempt,
    { paymentId, redirectUrl, amount }: PaymentSnapshot,
  ): Promise<Result<PaymentAttempt>> {
    const kept = { ...attempt, paymentId, redirectUrl, amountRial: attempt.amountRial ?? amount }
    const saved = await this.attempts.save(scope, kept)
    return saved.ok ? success(kept) : saved
  }

  /** Adds the URL of the payment page if one is needed, because not every answer of the service contains it. */
  private async findPage(
    payment: PaymentSnapshot,
    attempt: PaymentAttempt,
    still: Still,
  ): Promise<Result<PaymentSnapshot>> {
    const redirectUrl = payment.redirectUrl || attempt.redirectUrl
    if (redirectUrl || payment.status !== 'awaitingGateway') return success({ ...payment, redirectUrl })
    const found = await still(this.payments.findByKey(attempt.key))
    return found.ok ? success({ ...payment, redirectUrl: found.value?.redirectUrl ?? null }) : found
  }

  private async open(
    payment: PaymentSnapshot,
    order: { accountId: string; scope: PaymentScope },
    still: Still,
    isCurrent: () => boolean,
  ): Promise<Result<PaymentSnapshot>> {
    if (payment.status !== 'awaitingGateway') return success(payment)
    // Notes the payment first. If the user has left meanwhile, the page does not open, and the note is removed again.
    await this.paymentReturn.expect({ ...order, paymentId: payment.paymentId })
    if (await this.links.open(payment.redirectUrl ?? '', { canOpen: isCurrent })) return success(payment)
    await still(this.paymentReturn.forget())
    return failed(new ValidationFailure('payment.browser_failed'))
  }

  private run<T>(
    accountId: string,
    operation: string,
    isWanted: (() => boolean) | undefined,
    work: (still: Still, isCurrent: () => boolean) => Promise<Result<T>>,
  ): Promise<Result<T>> {
    return this.whileOnScreen.run(accountId, { context: `PaymentUseCase.${operation}`, isWanted }, work)
  }
}

const withAmount = (payment: PaymentSnapshot, { amountRial }: PaymentAttempt): PaymentSnapshot => ({
  ...payment,
  amount: payment.amount ?? amountRial,
})
