import type { Service } from '../../frame/service.ts'

interface Order {
  userId: string
  finalAmount: number
  status: 'PendingPayment' | 'Succeeded' | 'Cancelled' | 'Expired'
  /** Milliseconds since the epoch. */
  expiresAt: number
}

/** What people want to join, until it is paid. */
export const workspaceOrders: Service = {
  path: '/workspace/api',
  start(http, { state, signedIn, now }) {
    const orders = state.table<Order>('workspace_orders')
    const isOpen = ({ status, expiresAt }: Order) => status === 'PendingPayment' && expiresAt > now()

    http.get('/WorkspaceRequests/My/open-count', signedIn, (c) => {
      const own = [...orders.values()].filter(({ userId }) => userId === c.var.session.userId)
      return c.json({ data: { count: own.filter(isOpen).length } })
    })
  },
}
