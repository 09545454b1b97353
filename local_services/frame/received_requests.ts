import { matches } from './faults.ts'

/** A request as it arrived; a socket event has the method PUSH and its name as the path. */
export interface ReceivedRequest {
  readonly method: string
  readonly path: string
  readonly query?: Record<string, string>
  readonly headers?: Record<string, string>
  readonly body: unknown
  /** Absent until the request is answered, and for socket events. */
  status?: number
}

const limit = 1000

export class ReceivedRequests {
  private entries: ReceivedRequest[] = []

  add(entry: ReceivedRequest): ReceivedRequest {
    this.entries.push(entry)
    if (this.entries.length > limit) this.entries.shift()
    return entry
  }

  /** Oldest first; `*` in the path stands for any text. */
  find(method: string, path: string): ReceivedRequest[] {
    return this.entries.filter((entry) => entry.method === method && matches(path, entry.path))
  }

  clear() {
    this.entries = []
  }
}
