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
  /** The ids of the orders that are being paid or cancelled. */
  readonly busy: ReadonlySet<string>
  /** A payment may be under way: the user has begun one, or may have done so while they were away. */
  readonly isExpecting: boolean
}

interface Services {
  accountId: string
  filter: OrderFilter
  /** Sends its requests on behalf of the account. */
  orders: WorkoutOrderRepository
  payments: Pick<PaymentUseCase, 'pay' | 'recover'>
}

const scopeOf = (orderId: string): PaymentScope => `workout:${orderId}`

/** Orders for programs: the user's own, or those of the user's athletes. */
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

  /**
   * Loads the orders, and has the gateway asked about payments that were begun, because the user may come from paying.
   */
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
    // The orders may have changed only now, because the gateway was asked.
    if (hasAsked) await this.list.load()
  }

  /** Also drops the filter by assignment, which belongs to the previous athlete. */
  readonly filterAthlete = (athleteId: string | null): Promise<void> =>
    this.list.ask({ ...this.list.state.query, athleteId, assignmentId: null })

  readonly filterStatus = async (status: string | null): Promise<void> => {
    const { query } = this.list.state
    if (status !== (query.status ?? null)) await this.list.ask({ ...query, status })
  }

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

  /** Runs one action at a time for each order. Afterwards, the list is loaded again, whatever the outcome. */
  private async work(orderId: string, act: () => Promise<Notice | null>): Promise<void> {
    if (this.state.busy.has(orderId)) return
    this.patch({ busy: new Set([...this.state.busy, orderId]) })
    const notice = await act()
    this.patch({ busy: new Set([...this.state.busy].filter((id) => id !== orderId)) })
    if (notice) this.announce(notice)
    await this.list.load()
  }
}
