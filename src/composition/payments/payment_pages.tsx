/*
 * Builds the pages for a receipt, for workspace orders and for purchases. Cubits are made by
 * factories that bind the account and the device clock, and links between pages go through the
 * route builders. The list of workspace orders appears both as a page of its own and as a tab of
 * the purchases, and both take their wiring from the same helper.
 */
import { PaymentUseCase } from '@/application/payments/payment_use_case'
import { AccountWorkspaces } from '@/application/workspace/account_workspaces'
import { forAccount } from '@/core/context/account_context'
import { isOpenForPayment } from '@/domain/workspace/workspace_order'
import { WorkspaceRepository } from '@/domain/workspace/workspace_repository'
import { deviceClock } from '@/platform/calendar/device_time'
import { AppNavigator } from '@/platform/navigation/navigator'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { PurchasesPaymentsPage } from '@/presentation/features/payments/purchases_payments_page'
import { PaymentReceiptCubit } from '@/presentation/features/payments/receipt/payment_receipt_cubit'
import { PaymentReceiptPage } from '@/presentation/features/payments/receipt/payment_receipt_page'
import {
  PaymentsRouteBuilder,
  type PurchasesRoute,
  type ReceiptRoute,
  type WorkspaceOrdersRoute,
} from '@/presentation/features/payments/routing/payments_route_builder'
import { WorkspacePaymentCubit } from '@/presentation/features/payments/workspace_orders/workspace_payment_cubit'
import {
  WorkspacePayments,
  WorkspacePaymentsPage,
} from '@/presentation/features/payments/workspace_orders/workspace_payments_page'
import { WalletRouteBuilder } from '@/presentation/features/wallet/routing/wallet_route_builder'
import { TrainingRouteBuilder } from '@/presentation/features/workout/routing/training_route_builder'

export function buildReceipt(
  get: Lookup,
  { accountId, paymentId, title = 'purchases.payment_receipt', isReturn = false, onOpenOrder }: ReceiptRoute,
) {
  const createCubit = () =>
    new PaymentReceiptCubit({
      // The account and the payment are fixed here, so the cubit chooses nothing but the options
      // of a check. `asksGateway` below is true just for a receipt that is opened on the return
      // from a payment page, since `isReturn` defaults to false.
      check: (options) => get(PaymentUseCase).check(accountId, paymentId, options),
      asksGateway: isReturn,
      time: deviceClock,
    })
  return <PaymentReceiptPage title={title} createCubit={createCubit} onOpenOrder={onOpenOrder} />
}

/**
 * Shared props for the two places that show workspace orders. Spreading them keeps the cubit and
 * the way to a receipt the same in both.
 */
const workspacePayments = (get: Lookup, accountId: string) => ({
  createCubit: () =>
    new WorkspacePaymentCubit({
      accountId,
      orders: forAccount(accountId, get(WorkspaceRepository)),
      payments: get(PaymentUseCase),
      time: deviceClock,
      onListed: (orders) => {
        // The time is read once, so that the whole list is judged against the same moment. With
        // five listed orders of which two are still open for payment, the count passed on is 2.
        const now = deviceClock.now()
        void get(AccountWorkspaces).countOpenOrders(
          accountId,
          orders.filter((order) => isOpenForPayment(order, now)).length,
        )
      },
    }),
  // A receipt opened from the list passes neither `isReturn` nor `onOpenOrder`, so it falls back
  // to the defaults: it does not ask the gateway and has no way to an order.
  onOpenReceipt: (paymentId: string) =>
    void get(AppNavigator).push(() => get(PaymentsRouteBuilder).buildReceipt({ accountId, paymentId })),
})

export function buildWorkspaceOrders(get: Lookup, { accountId, requestId }: WorkspaceOrdersRoute) {
  return <WorkspacePaymentsPage {...workspacePayments(get, accountId)} highlightedRequestId={requestId} />
}

export function buildPurchases(
  get: Lookup,
  { accountId, categoryId, role, tab, orderStatus }: PurchasesRoute,
) {
  return (
    <PurchasesPaymentsPage
      role={role}
      initialTab={tab}
      build={{
        // The tabs are passed as functions, so the content of a tab is not built before the page
        // asks for it. The order status applies to the workouts tab alone.
        workouts: () =>
          get(TrainingRouteBuilder).buildOrdersTab({ accountId, categoryId, role, status: orderStatus }),
        // This embeds the bare list with a filter, whereas `buildWorkspaceOrders` shows it as a
        // full page with one request highlighted.
        subscriptions: () => <WorkspacePayments {...workspacePayments(get, accountId)} hasFilter />,
        transactions: () => get(WalletRouteBuilder).buildTransactions({ accountId, role }),
      }}
    />
  )
}
