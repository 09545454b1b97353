import { basePaths, isBelow, socketPath } from './base_paths.ts'
import { FieldError } from './fields.ts'

/** A fault that a test orders. */
export interface FaultOrder {
  /**
   * An HTTP method; PUSH for an event that a client sends over the socket, EVENT for one that it should get.
   */
  method: string
  /** The whole path, or the event's name; `*` stands for any text. */
  path: string
  /** How many matching requests are affected; 1 if absent. */
  times?: number
  /** Milliseconds to wait before the request or event is handled. */
  delay?: number
  /** How fast an uploaded file and the body of the answer are transferred. */
  bytesPerSecond?: number
  /**
   * What the client gets instead of the service's answer. If absent, the request is served.
   * `refused`: the connection breaks before the service gets the request.
   * `lost`: the service handles the request, but the connection breaks before the answer is sent.
   * `cut`: the answer arrives, then the connection breaks.
   * `half`: the connection breaks in the middle of an uploaded file or, if there is none, of the answer's body. Of a
   * body without a `content-length`, such as JSON, nothing arrives.
   * `silent`: the request is ignored, and never answered.
   * `nonsense`: a successful answer that is not JSON.
   * An object: this status and body. For an EVENT, the members of `body` replace those of its payload.
   * If the path is that of the socket itself, any of these refuses the connection.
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
    // Refuses a path that belongs to no service. Otherwise a test with a misspelt path could pass without the fault
    // that it needs.
    if (!reachable) throw new FieldError(`No local service lives at ${order.path}`)
    this.orders.push({ order, left: order.times ?? 1 })
  }

  /** Returns the first order that applies to the request, and counts it as used once. */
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
