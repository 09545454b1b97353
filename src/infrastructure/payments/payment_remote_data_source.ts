import { FormatException } from '@/core/exceptions/format_exception'
import { ValidationException } from '@/core/exceptions/server_exception'
import { anyText, dateTime, object, orNull, text } from '@/core/json/json_reader'
import type { AppHttpClient } from '@/core/network/app_http_client'
import type { HttpResponse } from '@/core/network/http_response'
import { isTextKey } from '@/core/texts/text_table'
import type { PaymentSnapshot, PaymentState } from '@/domain/payments/payment_snapshot'
import { rial } from '@/domain/payments/rial'
import { nullWhenMissing } from '@/infrastructure/http/null_when_missing'
import { walletService } from '@/infrastructure/http/service_addresses'
import type { CheckoutContextProvider } from './checkout_context_provider'

/** The states by the service's names, in lower case. */
const states: ReadonlyMap<string, PaymentState> = new Map([
  ['pending', 'pending'],
  ['awaitinggateway', 'awaitingGateway'],
  ['paid', 'paid'],
  ['succeeded', 'paid'],
  ['failed', 'failed'],
  ['cancelled', 'cancelled'],
  ['expired', 'expired'],
  ['requiresreview', 'requiresReview'],
])

const readSnapshot = object<PaymentSnapshot>((field) => ({
  paymentId: field('paymentId', text),
  status: states.get(field('status', anyText, '').toLowerCase()) ?? 'unknown',
  redirectUrl: field('redirectUrl', text, null),
  amount: field('amount', rial, null),
  refId: field('refId', anyText, null),
  nextCheckAtUtc: field('nextCheckAtUtc', orNull(dateTime), null),
  source: field('source', text, null) || null,
}))

/** Reads what the client has to do next. */
const readCheckout = object((field) =>
  field(
    'checkout',
    object((inside) => ({
      type: inside('type', text),
      reason: inside('reason', anyText, 'checkout_blocked'),
    })),
  ),
)

/** Creates and finds payments of orders, whose prices other services have set. */
export class PaymentRemoteDataSource {
  constructor(
    private readonly http: AppHttpClient,
    private readonly checkoutContext: Pick<CheckoutContextProvider, 'read'>,
  ) {}

  async create(payment: { paymentIntent: string; idempotencyKey: string }): Promise<PaymentSnapshot> {
    if (payment.paymentIntent === '') throw new ValidationException('payment.order_required')
    const checkoutContext = await this.checkoutContext.read()
    const response = await this.http.post(walletService`Payments`, {
      ifUnanswered: 'sendAgain',
      body: { ...payment, checkoutContext },
    })
    const { type, reason } = response.read(readCheckout)
    if (type === 'Redirect') return response.read(readSnapshot)
    if (type === 'BazaarPurchase')
      throw new ValidationException('payment.bazaar_dynamic_pricing_contract_required')
    if (type !== 'Blocked') throw new FormatException("checkout doesn't contain a known type")
    const code = `payment.${reason}`
    throw new ValidationException(isTextKey(code) ? code : 'payment.checkout_blocked')
  }

  read(paymentId: string): Promise<PaymentSnapshot> {
    return found(this.http.get(walletService`Payments/${paymentId}`))
  }

  check(paymentId: string): Promise<PaymentSnapshot> {
    return found(
      this.http.post(walletService`Payments/${paymentId}/check-status`, { ifUnanswered: 'nothingChanged' }),
    )
  }

  /** Returns null only for a 204. An unreadable answer is an error, because the user could otherwise pay twice. */
  async findByKey(key: string): Promise<PaymentSnapshot | null> {
    const response = await this.http.get(walletService`Payments/by-key`, { query: { key } })
    return response.statusCode === 204 ? null : response.read(readSnapshot)
  }
}

/** For a payment of another account, to which a link may lead, the service also answers that it does not exist. */
async function found(request: Promise<HttpResponse>): Promise<PaymentSnapshot> {
  const response = await nullWhenMissing(request)
  if (response === null) throw new ValidationException('payment.not_found')
  return response.read(readSnapshot)
}
