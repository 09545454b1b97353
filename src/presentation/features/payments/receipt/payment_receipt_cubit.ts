import type { SecureTimeService } from '@/application/device/secure_time_service'
import type { Failure } from '@/core/errors/failure'
import type { Result } from '@/core/errors/result'
import { isMoving, type PaymentSnapshot } from '@/domain/payments/payment_snapshot'
import { Cubit } from '@/platform/state_holders/cubit'
import { infoNotice, type Notice } from '@/presentation/shared/notices/notice'

export interface PaymentReceiptState {
  /** As the last successful check has returned it; null before that. */
  readonly payment: PaymentSnapshot | null
  readonly isLoading: boolean
  /** Why the last check failed. */
  readonly failure: Failure | null
}

interface Receipt {
  /**
   * Asks the service for the payment's present state. `asksGateway`: makes the service ask the payment gateway first.
   */
  check: (options: { asksGateway: boolean }) => Promise<Result<PaymentSnapshot>>
  /** Whether automatic checks use `asksGateway`, too: for users who have just come back from the gateway's page. */
  asksGateway: boolean
  time: Pick<SecureTimeService, 'now'>
}

/** In milliseconds. */
const usualPause = 10_000
const shortestPause = 3000
const longestPause = 60_000

/**
 * The state of one payment. Only the service's answers count, not the link by which the user has come back from paying.
 */
export class PaymentReceiptCubit extends Cubit<PaymentReceiptState, Notice> {
  constructor(private readonly receipt: Receipt) {
    super({ payment: null, isLoading: false, failure: null })
  }

  /** Does nothing while another check is running. */
  readonly refresh = async ({ asksGateway = this.receipt.asksGateway } = {}): Promise<void> => {
    if (this.state.isLoading) return
    const wanted = this.begin('check')
    this.patch({ isLoading: true, failure: null })
    const payment = await this.receipt.check({ asksGateway })
    if (!wanted()) return
    this.patch({
      isLoading: false,
      ...(payment.ok ? { payment: payment.value } : { failure: payment.failure }),
    })
  }

  /**
   * Checks at the user's request. If the payment is still in progress, a message says so, because nothing else would
   * change.
   */
  readonly checkNow = async (): Promise<void> => {
    // The check that is already running will show the payment's state.
    if (this.state.isLoading) return
    await this.refresh({ asksGateway: true })
    const { payment, failure } = this.state
    if (payment && !failure && isMoving(payment)) this.announce(infoNotice('wallet.payment_checked_pending'))
  }

  /** Returns the milliseconds until the next check: as the service advises, within limits. */
  readonly pause = (): number => {
    const { nextCheckAtUtc = null } = this.state.payment ?? {}
    if (nextCheckAtUtc === null) return usualPause
    const seconds = Math.trunc((nextCheckAtUtc.getTime() - this.receipt.time.now()) / 1000)
    return Math.min(Math.max(seconds * 1000, shortestPause), longestPause)
  }
}
