import type { PaymentScope, PaymentUseCase } from '@/application/payments/payment_use_case'
import { NetworkFailure } from '@/core/errors/failure'
import { hasFailed } from '@/domain/payments/payment_snapshot'
import {
  isOpen,
  type OrderFilter,
  type WorkoutOrder,
  type WorkoutOrderRepository,
} from '@/domain/workout/orders/workout_order'
import { Cubit } from '@/platform/state_holders/cubit'
import { PagedCubit } from '@/presentation/shared/lists/paged_cubit'
import { errorNotice, type Notice, successNotice } from '@/presentation/shared/notices/notice'
import { paymentNotice } from '@/presentation/shared/notices/payment_notice'

export interface WorkoutOrdersState {
  /** The orders that are being paid or cancelled. */
  readonly busy: ReadonlySet<string>
  /** Somebody has begun to pay, or may have while the user was elsewhere. */
  readonly isExpecting: boolean
}

interface Services {
  accountId: string
  filter: OrderFilter
  /** Asked on behalf of the account. */
  orders: WorkoutOrderRepository
  payments: Pick<PaymentUseCase, 'pay' | 'recover'>
}

const scopeOf = (orderId: string): PaymentScope => `workout:${orderId}`

/** Orders of programs, for who pays them and for who has sold them. */
export class WorkoutOrdersCubit extends Cubit<WorkoutOrdersState, Notice> {
  readonly list: PagedCubit<WorkoutOrder, OrderFilter>
  private hasLoaded = false

  constructor(private readonly services: Services) {
    super({ busy: new Set(), isExpecting: false })
    const { filter, orders } = services
    this.list = new PagedCubit({
      query: filter,
      keyOf: ({ id }) => id,
      fetch: (query, cursor) => orders.list(query, cursor),
    })
    this.own(() => this.list.close())
  }

  /** For whoever comes to the page, perhaps from paying: the gateway is asked as well. */
  readonly load = async (): Promise<void> => {
    const wanted = this.begin('load')
    if (this.hasLoaded) this.patch({ isExpecting: true })
    await this.list.load()
    if (!wanted()) return
    this.hasLoaded = true
    const { accountId, payments } = this.services
    let hasAsked = false
    for (const { id } of this.list.state.items.filter(isOpen)) {
      const payment = await payments.recover(accountId, scopeOf(id))
      if (!wanted()) return
      if (!payment.ok || payment.value === null) continue
      hasAsked = true
      if (!hasFailed(payment.value)) this.patch({ isExpecting: true })
    }
    // The order's service may have heard of it only now.
    if (hasAsked) await this.list.load()
  }

  /** Another athlete's orders are not those of the assignment that the page was opened for. */
  readonly filterAthlete = (athleteId: string | null): Promise<void> =>
    this.list.ask({ ...this.list.state.query, athleteId, assignmentId: null })

  readonly filterStatus = async (status: string | null): Promise<void> => {
    const { query } = this.list.state
    if (status !== (query.status ?? null)) await this.list.ask({ ...query, status })
  }

  /** The payment page replaces the application, so it opens only while `hasStayed` says that the user is still here. */
  readonly pay = (orderId: string, hasStayed: () => boolean): Promise<void> =>
    this.work(orderId, async () => {
      const { accountId, orders, payments } = this.services
      const isWanted = () => !this.isClosed && hasStayed()
      const payment = await payments.pay(accountId, {
        scope: scopeOf(orderId),
        createIntent: () => orders.createPaymentIntent(orderId),
        isWanted,
      })
      if (payment.ok) this.patch({ isExpecting: true })
      return isWanted() ? paymentNotice(payment) : null
    })

  readonly cancel = (orderId: string): Promise<void> =>
    this.work(orderId, async () => {
      const cancelled = await this.services.orders.cancel(orderId)
      if (cancelled.ok) return successNotice('label.order_cancelled')
      const { failure } = cancelled
      return errorNotice(
        failure instanceof NetworkFailure ? failure : { messageKey: 'workout.order.cancel_failed' },
      )
    })

  /** One thing at a time for each order. Whatever comes of it, the list then tells how it stands. */
  private async work(orderId: string, act: () => Promise<Notice | null>): Promise<void> {
    if (this.state.busy.has(orderId)) return
    this.patch({ busy: new Set([...this.state.busy, orderId]) })
    const notice = await act()
    this.patch({ busy: new Set([...this.state.busy].filter((id) => id !== orderId)) })
    if (notice) this.announce(notice)
    await this.list.load()
  }
}
