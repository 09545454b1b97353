import FilterListRounded from '@mui/icons-material/FilterListRounded'
import ReceiptLongOutlined from '@mui/icons-material/ReceiptLongOutlined'
import { Stack } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { receiptPaymentId } from '@/domain/payments/payment_return_link'
import { useHasStayed } from '@/platform/navigation/in_sight'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { ConfirmationDialog } from '@/presentation/shared/dialogs/confirmation_dialog'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { AppShimmer, AppShimmerPlaceholder } from '@/presentation/shared/feedback/app_shimmer'
import { AppDropdownField } from '@/presentation/shared/forms/app_dropdown_field'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { PagedList } from '@/presentation/shared/lists/paged_list'
import { useLoadInFront } from '@/presentation/shared/lists/use_load_in_front'
import { useRechecks } from '@/presentation/shared/lists/use_rechecks'
import { useNotices } from '@/presentation/shared/notices/use_notices'
import { displayStatus, statusLabelOf } from './order_display'
import { WorkspacePaymentCard } from './workspace_payment_card'
import type { WorkspacePaymentCubit } from './workspace_payment_cubit'

interface WorkspacePaymentsProps {
  createCubit: () => WorkspacePaymentCubit
  /** The order for which the user has opened the page. */
  highlightedRequestId?: string | null
  onOpenReceipt: (paymentId: string) => void
  /** Whether the user can filter the orders by their status. */
  hasFilter?: boolean
}

/** The account's orders for memberships, as a page of their own. */
export function WorkspacePaymentsPage(props: WorkspacePaymentsProps) {
  const translate = useTranslate()
  return (
    <AppScaffold title={translate.get('label.workspace_orders')} fixed>
      <WorkspacePayments {...props} />
    </AppScaffold>
  )
}

/** The content of `WorkspacePaymentsPage`, which is also a tab of another page. */
export function WorkspacePayments({
  createCubit,
  highlightedRequestId = null,
  onOpenReceipt,
  hasFilter = false,
}: WorkspacePaymentsProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const hasStayed = useHasStayed()
  const cubit = useOwned(createCubit)
  const { orders, busy } = useCubitState(cubit)
  useNotices(cubit)
  useLoadInFront(cubit.load)
  useRechecks(cubit.isFollowing ? cubit.follow : null, { every: 5000, most: 24 })

  const cancel = async (requestId: string) => {
    const confirmed = await ConfirmationDialog.show(navigator, {
      title: 'label.cancel_order',
      message: 'label.cancel_order_confirm',
      confirm: 'label.cancel_order',
      cancel: 'label.back',
    })
    if (confirmed) await cubit.cancel(requestId)
  }
  return (
    <PagedList
      list={cubit}
      keyOf={({ requestId }) => requestId}
      gap={12}
      header={hasFilter && orders.length > 0 && <StatusFilter cubit={cubit} />}
      skeleton={
        <AppShimmer>
          <Stack spacing="12px">
            {[1, 2, 3].map((row) => (
              <AppShimmerPlaceholder key={row} height={190} radius={20} />
            ))}
          </Stack>
        </AppShimmer>
      }
      empty={
        <AppFeedback
          icon={ReceiptLongOutlined}
          title={translate.get(
            orders.length === 0 ? 'workspace.payment.empty' : 'workspace.payment.no_matching_orders',
          )}
        />
      }
    >
      {(order) => {
        const { requestId } = order
        const paymentId = receiptPaymentId(order.paymentReference)
        return (
          <WorkspacePaymentCard
            order={order}
            isHighlighted={requestId === highlightedRequestId}
            isBusy={busy.has(requestId)}
            canResume={cubit.canResume(order)}
            onPay={() => cubit.pay(requestId, hasStayed)}
            onCancel={() => cancel(requestId)}
            onExpired={cubit.read}
            onOpenReceipt={paymentId === null ? undefined : () => onOpenReceipt(paymentId)}
          />
        )
      }}
    </PagedList>
  )
}

function StatusFilter({ cubit }: { cubit: WorkspacePaymentCubit }) {
  const translate = useTranslate()
  const { orders, query } = useCubitState(cubit)
  // The chosen status stays in the menu, even if no order has it any more.
  const statuses = new Set([...orders.map(displayStatus), ...(query === null ? [] : [query])])
  return (
    <AppDropdownField
      label={translate.get('financial.status_label')}
      hint={translate.get('label.all')}
      leadingIcon={FilterListRounded}
      value={query}
      items={[
        { value: null, label: translate.get('label.all') },
        ...[...statuses].map((status) => ({ value: status, label: translate.get(statusLabelOf(status)) })),
      ]}
      onChanged={cubit.filter}
    />
  )
}
