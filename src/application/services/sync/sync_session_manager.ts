import { defer, filter, firstValueFrom, merge, Subject, timeout } from 'rxjs'
import { AccountContext } from '@/core/context/account_context'
import { CreateSessionId } from '@/core/utils/create_session_id'

/** A slow phone may need longer for all that has waited, but not for the next answer. */
const longestSilence = 5_000

/** Questions to the chat service that belong together, with the answers that are still to come. */
export class SyncSession {
  /** The service repeats it in each answer. */
  readonly id = CreateSessionId.newSession(AccountContext.currentId)
  /** Something was answered or dealt with; an error ends the session. */
  readonly progress = new Subject<void>()
  private readonly missing = new Map<string, number>()
  private lastAnswer: Promise<void> = Promise.resolve()

  get isComplete(): boolean {
    return [...this.missing.values()].every((count) => count === 0)
  }

  /** Before the question is asked: its answers may be quick. */
  expect(answer: string, count = 1): void {
    this.missing.set(answer, count)
  }

  /** One of the expected answers is complete, with everything that it has brought. */
  complete(answer: string): void {
    const count = this.missing.get(answer) ?? 0
    if (count > 0) this.missing.set(answer, count - 1)
  }

  /** Deals with an answer as soon as those before it are done. */
  apply(work: () => Promise<void>): void {
    this.progress.next()
    this.lastAnswer = this.lastAnswer.then(work).then(
      () => this.progress.next(),
      (error: unknown) => this.progress.error(error),
    )
  }
}

/** The sessions of all accounts that wait for answers. */
export class SyncSessionManager {
  private readonly sessions = new Map<string, SyncSession>()

  /** Resolves when all that was asked for has been answered and dealt with. */
  async run(ask: (session: SyncSession) => Promise<unknown>): Promise<void> {
    const session = new SyncSession()
    this.sessions.set(session.id, session)
    let isAsked = false
    const asking = defer(async () => {
      await ask(session)
      isAsked = true
    })
    try {
      await firstValueFrom(
        merge(session.progress, asking).pipe(
          timeout({ each: longestSilence }),
          filter(() => isAsked && session.isComplete),
        ),
      )
    } finally {
      this.sessions.delete(session.id)
    }
  }

  /** Null when nobody waits for answers any more, or they are another account's. */
  find(sessionId: string): SyncSession | null {
    const isOwn = sessionId.startsWith(`${AccountContext.currentId}::`)
    return (isOwn && this.sessions.get(sessionId)) || null
  }
}
