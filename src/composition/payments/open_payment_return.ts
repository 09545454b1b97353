import { PaymentReturn } from '@/application/payments/payment_return'
import { SnackBarHelper } from '@/core/helpers/snack_bar_helper'
import { Translate } from '@/core/texts/translate'
import { UserPreferencesRepository } from '@/domain/settings/user_preferences_repository'
import { AppNavigator } from '@/platform/navigation/navigator'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { PaymentsRouteBuilder } from '@/presentation/features/payments/routing/payments_route_builder'

const workspaceOrder = /^workspace:(.+)$/

/** Shows whoever comes back from a payment page what has become of the payment. */
export async function openPaymentReturn(get: Lookup, accountId: string): Promise<void> {
  const returned = await get(PaymentReturn).take(accountId)
  if (returned === null) return
  if (returned === 'of_another_account') {
    const translate = new Translate(get(UserPreferencesRepository).locale)
    SnackBarHelper.show(translate.get('wallet.return_account_hint'))
    return
  }
  const navigator = get(AppNavigator)
  const pages = get(PaymentsRouteBuilder)
  const [, requestId] = workspaceOrder.exec(returned.scope ?? '') ?? []
  void navigator.push(() =>
    pages.buildReceipt({
      accountId,
      paymentId: returned.paymentId,
      title: 'earnings.payment_history',
      isReturn: true,
      onOpenOrder: requestId
        ? () => void navigator.replace(() => pages.buildWorkspaceOrders({ accountId, requestId }))
        : undefined,
    }),
  )
}
