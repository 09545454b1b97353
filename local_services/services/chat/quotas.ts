import { PushRefusal } from '../../frame/chat_socket.ts'
import type { Quotas, Service } from '../../frame/service.ts'

/** High enough that nobody reaches them by hand. */
export const usualQuotas: Quotas = { send: 200, receipts: 1000, sync: 2000 }

const period = 10_000

const kinds: Record<string, keyof Quotas> = {
  'send.message': 'send',
  'seen.range': 'receipts',
  'seen.message': 'receipts',
  'delivery.message': 'receipts',
  'sync.delivery.messages.update': 'receipts',
}

/** Refuses the pushes of users who send too many, and says when to try again. */
export const quotas: Service = {
  path: '/chat/api',
  start(_http, { socket, now, quotas }) {
    const spent = new Map<string, { count: number; until: number }>()

    socket.beforeEach((userId, event) => {
      const kind = kinds[event] ?? 'sync'
      const known = spent.get(`${userId}/${kind}`)
      const current = known && now() < known.until ? known : { count: 0, until: now() + period }
      spent.set(`${userId}/${kind}`, current)
      current.count += 1
      if (current.count > quotas[kind]) {
        throw new PushRefusal({ reason: 'rate_limited', retryAfterMs: current.until - now() })
      }
    })
  },
}
