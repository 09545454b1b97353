import { PaymentReturn } from '@/application/payments/payment_return'
import { AccountWorkspaces } from '@/application/workspace/account_workspaces'
import { Translate } from '@/core/texts/translate'
import { UserPreferencesRepository } from '@/domain/settings/user_preferences_repository'
import { verifiedWith } from '@/domain/wallet/verification_scope'
import { AppNavigator } from '@/platform/navigation/navigator'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { PaymentsRouteBuilder } from '@/presentation/features/payments/routing/payments_route_builder'
import {
  verificationPage,
  WalletRouteBuilder,
} from '@/presentation/features/wallet/routing/wallet_route_builder'
import { TrainingRouteBuilder } from '@/presentation/features/workout/routing/training_route_builder'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'

const workspaceOrder = /^workspace:(.+)$/
const workoutOrder = /^workout:/

/** Opens the receipt when the user has come back from a payment page. */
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
  const verified = verifiedWith(returned.scope)
  // Below the receipt lies the page of the verification that was paid for. It is opened first, unless it is still open.
  const page = verified && verificationPage(verified.bankAccountId)
  if (verified && !navigator.openRoutes.some(({ name }) => name === page)) {
    const { bankAccountId: id } = verified
    const wallet = get(WalletRouteBuilder)
    // Below that page, coaches also get the list of their bank accounts, where they continue with the next step.
    const isCoach = get(AccountWorkspaces).current(accountId).selected?.role === 'mentor'
    if (isCoach) void navigator.push(() => wallet.buildBankAccounts(accountId))
    void wallet.openVerification({ accountId, bank: id === null ? undefined : { id } })
  }
  const buildOrders = () => {
    if (requestId) return pages.buildWorkspaceOrders({ accountId, requestId })
    return get(TrainingRouteBuilder).buildOrders({ accountId, role: 'member', categoryId: null })
  }
  const hasOrder = requestId !== undefined || workoutOrder.test(returned.scope ?? '')
  void navigator.push(() =>
    pages.buildReceipt({
      accountId,
      paymentId: returned.paymentId,
      title: 'earnings.payment_history',
      isReturn: true,
      onOpenOrder: hasOrder ? () => void navigator.replace(buildOrders) : undefined,
    }),
  )
}
