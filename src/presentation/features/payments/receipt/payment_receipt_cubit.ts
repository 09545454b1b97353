import type { SecureTimeService } from '@/application/device/secure_time_service'
import type { Failure } from '@/core/errors/failure'
import type { Result } from '@/core/errors/result'
import { isMoving, type PaymentSnapshot } from '@/domain/payments/payment_snapshot'
import { Cubit } from '@/platform/state_holders/cubit'
import { infoNotice, type Notice } from '@/presentation/shared/notices/notice'

export interface PaymentReceiptState {
  /** As it was last seen; null until then. */
  readonly payment: PaymentSnapshot | null
  readonly isLoading: boolean
  /** Why the last look brought nothing. */
  readonly failure: Failure | null
}

interface Receipt {
  /** Asks for the payment as it stands now. */
  check: (options: { asksGateway: boolean }) => Promise<Result<PaymentSnapshot>>
  /** Whether a mere look has the service ask the gateway too: for who has just been there. */
  asksGateway: boolean
  time: Pick<SecureTimeService, 'now'>
}

/** In milliseconds. */
const usualPause = 10_000
const shortestPause = 3000
const longestPause = 60_000

/** What has become of one payment. Only the service's answer says so. */
export class PaymentReceiptCubit extends Cubit<PaymentReceiptState, Notice> {
  constructor(private readonly receipt: Receipt) {
    super({ payment: null, isLoading: false, failure: null })
  }

  /** Nothing while a look is under way. */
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

  /** For the user's own question, which wants an answer also when nothing has changed. */
  readonly checkNow = async (): Promise<void> => {
    // The check that is already running will show the payment's state.
    if (this.state.isLoading) return
    await this.refresh({ asksGateway: true })
    const { payment, failure } = this.state
    if (payment && !failure && isMoving(payment)) this.announce(infoNotice('wallet.payment_checked_pending'))
  }

  /** When to look again: as the service advises, within reason. */
  readonly pause = (): number => {
    const { nextCheckAtUtc = null } = this.state.payment ?? {}
    if (nextCheckAtUtc === null) return usualPause
    const seconds = Math.trunc((nextCheckAtUtc.getTime() - this.receipt.time.now()) / 1000)
    return Math.min(Math.max(seconds * 1000, shortestPause), longestPause)
  }
}
