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

/** The service returns all orders at once, without pages. `query` is the display status to show; null for all. */
export interface WorkspacePaymentsState extends PagedState<WorkspaceOrder, string | null> {
  /** All orders, whether the filter shows them or not. */
  readonly orders: readonly WorkspaceOrder[]
  /** The last known payments, by the order's `requestId`. They are checked only while the order is pending. */
  readonly payments: ReadonlyMap<string, PaymentSnapshot>
  /** The orders that are being paid or cancelled. */
  readonly busy: ReadonlySet<string>
}

interface Services {
  accountId: string
  /** Sends its requests on behalf of the account. */
  orders: Pick<WorkspaceRepository, 'getMyRequests' | 'createPaymentIntent' | 'cancelRequest'>
  payments: Pick<PaymentUseCase, 'pay' | 'recover'>
  time: Pick<SecureTimeService, 'now'>
  /** Called with each list that was loaded, to count the orders that still have to be paid. */
  onListed: (orders: readonly WorkspaceOrder[]) => void
}

const scopeOf = (requestId: string): PaymentScope => `workspace:${requestId}`

/** The account's orders for memberships, and the state of their payments. */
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

  /**
   * Loads the orders and the payments of pending ones. The service also asks the payment gateway, because the user may
   * come back from paying.
   */
  readonly load = (): Promise<void> => this.refresh({ asksGateway: true })
  readonly retry = this.load
  readonly loadMore = async (): Promise<void> => {}
  /** Like `load`, but without the question to the payment gateway: for regular checks. */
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
    // If the state of a payment has changed, its order may have changed, too.
    if (wanted() && hasChanged) await this.read()
  }

  /** Loads the orders without their payments. */
  readonly read = async (): Promise<void> => {
    const wanted = this.begin('orders')
    this.patch({ loading: this.state.orders.length === 0 ? 'first' : 'refresh', failure: null })
    const orders = await this.services.orders.getMyRequests()
    if (!wanted()) return
    if (!orders.ok) return this.patch({ loading: null, failure: orders.failure })
    this.services.onListed(orders.value)
    this.show(orders.value, this.state.query)
  }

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

  /** Whether the order already has a payment page, to which the user can return. */
  canResume({ requestId }: WorkspaceOrder): boolean {
    return this.state.payments.get(requestId)?.status === 'awaitingGateway'
  }

  /**
   * Whether an order can change without the user: its payment is in progress or was successful, or the order has
   * expired, and the service still has to change its status.
   */
  get isFollowing(): boolean {
    return this.state.orders.filter(isPending).some((order) => {
      const payment = this.state.payments.get(order.requestId)
      if (payment && (isMoving(payment) || payment.status === 'paid')) return true
      const isOver = order.expiresAtUtc !== null && order.expiresAtUtc.getTime() <= this.services.time.now()
      return isOver || (order.paymentState === 'AwaitingPayment' && !(payment && hasFailed(payment)))
    })
  }

  /**
   * Runs one action at a time for each order; a second one is ignored. Reloads the list afterwards, even if the action
   * failed.
   */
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
