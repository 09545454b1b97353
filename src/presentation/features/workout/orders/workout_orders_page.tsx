import ReceiptLongOutlined from '@mui/icons-material/ReceiptLongOutlined'
import { Stack } from '@mui/material'
import { useCallback } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { isOpen, type WorkoutOrder } from '@/domain/workout/orders/workout_order'
import { useHasStayed } from '@/platform/navigation/in_sight'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { ConfirmationDialog } from '@/presentation/shared/dialogs/confirmation_dialog'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { FilterChips } from '@/presentation/shared/forms/filter_chips'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { PagedList } from '@/presentation/shared/lists/paged_list'
import { useLoadInFront } from '@/presentation/shared/lists/use_load_in_front'
import { useRechecks } from '@/presentation/shared/lists/use_rechecks'
import { useNotices } from '@/presentation/shared/notices/use_notices'
import { ProfileRefreshScope } from '@/presentation/shared/profile/refresh/profile_refresh_scope'
import { AthleteFilter } from '../athletes/athlete_filter'
import { WorkoutSectionSkeleton } from '../shared/workout_skeletons'
import { OrderDetails } from './order_details'
import { WorkoutOrderCard } from './workout_order_card'
import type { WorkoutOrdersCubit } from './workout_orders_cubit'

interface WorkoutOrdersProps {
  createCubit: () => WorkoutOrdersCubit
  /** Lets a coach choose an athlete, and returns the id. Missing for athletes, and if the page is about all sports. */
  pickAthlete?: () => Promise<string | undefined>
}

/** Orders for programs, on a page of their own. */
export function WorkoutOrdersPage(props: WorkoutOrdersProps) {
  const translate = useTranslate()
  return (
    <AppScaffold title={translate.get('workout.order.title')} fixed>
      <WorkoutOrders {...props} statuses={ofPage} />
    </AppScaffold>
  )
}

/** The same orders as a tab, beside the user's other payments. */
export const WorkoutOrdersTab = (props: WorkoutOrdersProps) => <WorkoutOrders {...props} statuses={ofTab} />

const ofPage = [
  null,
  'Succeeded',
  'PendingPayment',
  'Verifying',
  'Failed',
  'Cancelled',
  'Expired',
  'RequiresReview',
] as const

const ofTab = [
  null,
  'Succeeded',
  'PendingPayment',
  'Failed',
  'Refunded',
  'Verifying',
  'Cancelled',
  'Expired',
  'RequiresReview',
] as const

function WorkoutOrders({
  createCubit,
  pickAthlete,
  statuses,
}: WorkoutOrdersProps & { statuses: typeof ofPage | typeof ofTab }) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const hasStayed = useHasStayed()
  const cubit = useOwned(createCubit)
  const { busy, isExpecting } = useCubitState(cubit)
  const { query, items } = useCubitState(cubit.list)
  useNotices(cubit)
  useLoadInFront(cubit.load)
  useRechecks(isExpecting && items.some(isOpen) ? cubit.list.load : null, { every: 5000, most: 24 })

  const openDetails = useCallback(
    (order: WorkoutOrder) => void navigator.push(() => <OrderDetails order={order} />, { kind: 'dialog' }),
    [navigator],
  )
  const pay = useCallback((orderId: string) => void cubit.pay(orderId, hasStayed), [cubit, hasStayed])
  const cancel = useCallback(
    async (orderId: string) => {
      const confirmed = await ConfirmationDialog.show(navigator, {
        title: 'workout.order.cancel_title',
        message: 'workout.order.cancel_body',
        confirm: 'workout.order.cancel_confirmed',
        cancel: 'label.back',
      })
      if (confirmed) await cubit.cancel(orderId)
    },
    [navigator, cubit],
  )
  const isCoach = query.role === 'mentor'
  const { athleteId = null, status = null } = query
  const nameOf = (value: string | null) =>
    value === 'Failed' && statuses === ofTab
      ? translate.get('workout.filter.last_attempt_failed')
      : translate.getByName(`workout.filter.${value ?? 'all'}`)
  const list = (
    <PagedList
      list={cubit.list}
      keyOf={({ id }) => id}
      gap={12}
      header={
        <Stack spacing="4px">
          {isCoach && (pickAthlete || athleteId) && (
            <AthleteFilter athleteId={athleteId} pickAthlete={pickAthlete} onChanged={cubit.filterAthlete} />
          )}
          <FilterChips
            label={translate.get('financial.status_label')}
            values={statuses}
            selected={status}
            nameOf={nameOf}
            onSelected={cubit.filterStatus}
          />
        </Stack>
      }
      skeleton={<WorkoutSectionSkeleton cards={4} />}
      empty={
        <AppFeedback
          icon={ReceiptLongOutlined}
          title={translate.get('workout.order.empty')}
          message={translate.get('workout.order.empty_hint')}
        />
      }
    >
      {(order) => (
        <WorkoutOrderCard
          order={order}
          isBusy={busy.has(order.id)}
          showAthlete={isCoach && athleteId === null}
          onOpen={openDetails}
          onPay={pay}
          onCancel={cancel}
        />
      )}
    </PagedList>
  )
  return isCoach ? (
    <ProfileRefreshScope categoryId={query.categoryId ?? ''} showWorkspaceNames>
      {list}
    </ProfileRefreshScope>
  ) : (
    list
  )
}
