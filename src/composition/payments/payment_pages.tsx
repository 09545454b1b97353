import { SecureTimeService } from '@/application/device/secure_time_service'
import { PaymentUseCase } from '@/application/payments/payment_use_case'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { PaymentReceiptCubit } from '@/presentation/features/payments/receipt/payment_receipt_cubit'
import { PaymentReceiptPage } from '@/presentation/features/payments/receipt/payment_receipt_page'
import type { ReceiptRoute } from '@/presentation/features/payments/routing/payments_route_builder'

export function buildReceipt(
  get: Lookup,
  { accountId, paymentId, title = 'purchases.payment_receipt', isReturn = false, onOpenOrder }: ReceiptRoute,
) {
  const createCubit = () =>
    new PaymentReceiptCubit({
      check: (options) => get(PaymentUseCase).check(accountId, paymentId, options),
      asksGateway: isReturn,
      time: get(SecureTimeService),
    })
  return <PaymentReceiptPage title={title} createCubit={createCubit} onOpenOrder={onOpenOrder} />
}
