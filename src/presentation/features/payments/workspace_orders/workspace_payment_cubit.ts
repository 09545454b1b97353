import type { SecureTimeService } from '@/application/device/secure_time_service'
import type { PaymentScope, PaymentUseCase } from '@/application/payments/payment_use_case'
import { hasFailed, isMoving, type PaymentSnapshot } from '@/domain/payments/payment_snapshot'
import { isPending, type WorkspaceOrder } from '@/domain/workspace/workspace_order'
import type { WorkspaceRepository } from '@/domain/workspace/workspace_repository'
import { Cubit } from '@/platform/state_holders/cubit'
import type { PagedState } from '@/presentation/shared/lists/paged_cubit'
import { errorNotice, type Notice, successNotice } from '@/presentation/shared/notices/notice'
import { paymentNotice } from '@/presentation/shared/notices/payment_notice'
import { displayStatus } from './order_display'

/** A list that comes whole. `query` is the display status that is shown; null for all. */
export interface WorkspacePaymentsState extends PagedState<WorkspaceOrder, string | null> {
  /** Whatever their status. */
  readonly orders: readonly WorkspaceOrder[]
  /** The payments of pending orders as they were last seen, by order. */
  readonly payments: ReadonlyMap<string, PaymentSnapshot>
  /** The orders that are being paid or cancelled. */
  readonly busy: ReadonlySet<string>
}

interface Services {
  accountId: string
  /** Asked on behalf of the account. */
  orders: Pick<WorkspaceRepository, 'getMyRequests' | 'createPaymentIntent' | 'cancelRequest'>
  payments: Pick<PaymentUseCase, 'pay' | 'recover'>
  time: Pick<SecureTimeService, 'now'>
  /** Hears of every list: how many of them still wait for something. */
  onListed: (orders: readonly WorkspaceOrder[]) => void
}

const scopeOf = (requestId: string): PaymentScope => `workspace:${requestId}`

/** The account's orders of memberships, and how their payments stand. */
export class WorkspacePaymentCubit extends Cubit<WorkspacePaymentsState, Notice> {
  constructor(private readonly services: Services) {
    super({
      query: null,
      items: [],
      loading: 'first',
      failure: null,
      hasMore: false,
      orders: [],
      payments: new Map(),
      busy: new Set(),
    })
  }

  /** The orders, and how the payments of those stand that wait for money: whoever comes back may have paid. */
  readonly load = (): Promise<void> => this.refresh({ asksGateway: true })
  readonly retry = this.load
  readonly loadMore = async (): Promise<void> => {}
  /** Looks again without troubling the gateway. */
  readonly follow = (): Promise<void> => this.refresh({ asksGateway: false })

  readonly filter = (status: string | null): void => this.show(this.state.orders, status)

  private async refresh(options: { asksGateway: boolean }): Promise<void> {
    const wanted = this.begin('payments')
    await this.read()
    const { accountId, payments } = this.services
    let hasChanged = false
    for (const { requestId } of this.state.orders.filter(isPending)) {
      if (!wanted()) return
      const payment = await payments.recover(accountId, scopeOf(requestId), options)
      if (!payment.ok || payment.value === null) continue
      hasChanged ||= this.state.payments.get(requestId)?.status !== payment.value.status
      this.keep(requestId, payment.value)
    }
    // What has been paid since may have changed its order, too.
    if (wanted() && hasChanged) await this.read()
  }

  /** The orders alone. */
  readonly read = async (): Promise<void> => {
    const wanted = this.begin('orders')
    this.patch({ loading: this.state.orders.length === 0 ? 'first' : 'refresh', failure: null })
    const orders = await this.services.orders.getMyRequests()
    if (!wanted()) return
    if (!orders.ok) return this.patch({ loading: null, failure: orders.failure })
    this.services.onListed(orders.value)
    this.show(orders.value, this.state.query)
  }

  /** The payment page replaces the application, so it opens only while `hasStayed` says that the user is still here. */
  readonly pay = (requestId: string, hasStayed: () => boolean): Promise<void> =>
    this.work(requestId, async () => {
      const { accountId, orders, payments } = this.services
      const isWanted = () => !this.isClosed && hasStayed()
      const payment = await payments.pay(accountId, {
        scope: scopeOf(requestId),
        createIntent: () => orders.createPaymentIntent(requestId),
        isWanted,
      })
      if (payment.ok) this.keep(requestId, payment.value)
      return isWanted() ? paymentNotice(payment) : null
    })

  readonly cancel = (requestId: string): Promise<void> =>
    this.work(requestId, async () => {
      const cancelled = await this.services.orders.cancelRequest(requestId)
      return cancelled.ok ? successNotice('label.order_cancelled') : errorNotice(cancelled.failure)
    })

  /** A page on which it can be paid is open already. */
  canResume({ requestId }: WorkspaceOrder): boolean {
    return this.state.payments.get(requestId)?.status === 'awaitingGateway'
  }

  /** Something goes on without the user: a payment, or the end of an order whose time is up. */
  get isFollowing(): boolean {
    return this.state.orders.filter(isPending).some((order) => {
      const payment = this.state.payments.get(order.requestId)
      if (payment && (isMoving(payment) || payment.status === 'paid')) return true
      const isOver = order.expiresAtUtc !== null && order.expiresAtUtc.getTime() <= this.services.time.now()
      return isOver || (order.paymentState === 'AwaitingPayment' && !(payment && hasFailed(payment)))
    })
  }

  /** One thing at a time for each order. Whatever comes of it, the list is then read anew. */
  private async work(requestId: string, act: () => Promise<Notice | null>): Promise<void> {
    if (this.state.busy.has(requestId)) return
    this.patch({ busy: new Set([...this.state.busy, requestId]) })
    const notice = await act()
    this.patch({ busy: new Set([...this.state.busy].filter((id) => id !== requestId)) })
    if (notice) this.announce(notice)
    await this.read()
  }

  private keep(requestId: string, payment: PaymentSnapshot): void {
    this.patch({ payments: new Map([...this.state.payments, [requestId, payment]]) })
  }

  private show(orders: readonly WorkspaceOrder[], query: string | null): void {
    const items = query === null ? orders : orders.filter((order) => displayStatus(order) === query)
    this.patch({ orders, query, items, loading: null })
  }
}
