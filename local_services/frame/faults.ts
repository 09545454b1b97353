import { basePaths, isBelow, socketPath } from './base_paths.ts'
import { FieldError } from './fields.ts'

/** What a test wants to go wrong. */
export interface FaultOrder {
  /**
   * An HTTP method; PUSH for an event that a client sends over the socket, EVENT for one that it should get.
   */
  method: string
  /** The whole path, or the event's name; `*` stands for any text. */
  path: string
  /** How many requests it meets; 1 when absent. */
  times?: number
  /** Milliseconds to wait before anything else happens. */
  delay?: number
  /** How fast the request's bytes come in and those of its answer go out. */
  bytesPerSecond?: number
  /**
   * What the client gets instead of the service's answer; absent, the request is served.
   * `refused`: the connection breaks before the service hears of it.
   * `lost`: the service does its work, but the connection breaks in place of the answer.
   * `cut`: the answer arrives, then the connection breaks.
   * `half`: the connection breaks in the middle of the upload, or else of the answer.
   * `silent`: nothing happens, and nothing ever comes back.
   * `nonsense`: a successful answer that is not JSON.
   * With a status and a body: these. An EVENT comes with the body's members in place of its own.
   */
  answer?: 'refused' | 'lost' | 'cut' | 'half' | 'silent' | 'nonsense' | { status: number; body?: unknown }
}

export class Faults {
  private orders: { order: FaultOrder; left: number }[] = []

  order(order: FaultOrder) {
    const reachable =
      order.method === 'PUSH' ||
      order.method === 'EVENT' ||
      order.path.startsWith('*') ||
      order.path === socketPath ||
      basePaths.some((base) => isBelow(order.path, base))
    // An order that can never be met would let a test pass for the wrong reason.
    if (!reachable) throw new FieldError(`No local service lives at ${order.path}`)
    this.orders.push({ order, left: order.times ?? 1 })
  }

  /** The first order that this request meets; it counts as used. */
  take(method: string, path: string): FaultOrder | undefined {
    const found = this.orders.find(
      ({ order, left }) => left > 0 && order.method === method && matches(order.path, path),
    )
    if (found) found.left -= 1
    return found?.order
  }

  clear() {
    this.orders = []
  }
}

export function matches(pattern: string, path: string): boolean {
  const parts = pattern.split('*').map((part) => part.replace(/[.+?^${}()|[\]\\]/g, '\\$&'))
  return new RegExp(`^${parts.join('.*')}$`).test(path)
}
