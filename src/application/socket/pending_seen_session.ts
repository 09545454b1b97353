import type { SessionCheck } from '@/application/account/auth_state_manager'
import { AsyncVariable } from '@/platform/async_context/async_variable'

const running = new AsyncVariable<PendingSeenSession>('pending_seen_session')

/** The sign-in under which a read receipt arrived: one that waits for its message must not outlive it. */
export class PendingSeenSession {
  constructor(
    readonly accountId: string,
    readonly isCurrent: SessionCheck,
  ) {}

  /** The one within which the present work runs. */
  static get current(): PendingSeenSession | null {
    return running.get() ?? null
  }

  run<R>(body: () => R): R {
    return running.run(this, body)
  }
}
