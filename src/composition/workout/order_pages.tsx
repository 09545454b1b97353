import { PaymentUseCase } from '@/application/payments/payment_use_case'
import { forAccount } from '@/core/context/account_context'
import { WorkoutOrderRepository } from '@/domain/workout/orders/workout_order'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { WorkoutOrdersCubit } from '@/presentation/features/workout/orders/workout_orders_cubit'
import {
  WorkoutOrdersPage,
  WorkoutOrdersTab,
} from '@/presentation/features/workout/orders/workout_orders_page'
import type { OrdersRoute } from '@/presentation/features/workout/routing/training_route_builder'
import { pickAthlete } from './pick_athlete'

export const buildOrders = (get: Lookup, route: OrdersRoute) => (
  <WorkoutOrdersPage {...ordersOf(get, route)} />
)

export const buildOrdersTab = (get: Lookup, route: OrdersRoute) => (
  <WorkoutOrdersTab {...ordersOf(get, route)} />
)

const ordersOf = (get: Lookup, { accountId, ...filter }: OrdersRoute) => {
  const { role, categoryId } = filter
  return {
    createCubit: () =>
      new WorkoutOrdersCubit({
        accountId,
        filter,
        orders: forAccount(accountId, get(WorkoutOrderRepository)),
        payments: get(PaymentUseCase),
      }),
    pickAthlete:
      role === 'mentor' && categoryId !== null
        ? () => pickAthlete(get, { accountId, categoryId })
        : undefined,
  }
}
