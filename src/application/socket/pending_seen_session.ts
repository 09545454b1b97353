import type { SessionCheck } from '@/application/account/auth_state_manager'
import { AsyncVariable } from '@/platform/async_context/async_variable'

const running = new AsyncVariable<PendingSeenSession>('pending_seen_session')

/** The sign-in during which an event came. A read receipt that waits for its message is dropped when the sign-in ends. */
export class PendingSeenSession {
  constructor(
    readonly accountId: string,
    readonly isCurrent: SessionCheck,
  ) {}

  /** The session within which the calling code runs; null if there is none. */
  static get current(): PendingSeenSession | null {
    return running.get() ?? null
  }

  run<R>(body: () => R): R {
    return running.run(this, body)
  }
}
