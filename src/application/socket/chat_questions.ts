import { catchError, defer, EMPTY, filter, firstValueFrom, ignoreElements, map, merge, timeout } from 'rxjs'
import type { ChatCooldownService } from '@/application/chat/sending/chat_cooldown_service'
import { AccountContext } from '@/core/context/account_context'
import type { JsonRecord } from '@/core/json/json_reader'
import { ObsoleteWorkException } from '@/platform/promises/while_current'
import { SocketPushException } from './socket_push_exception'
import type { SocketSessionManager } from './socket_session_manager'

export interface ChatQuestion {
  readonly event: string
  readonly payload: JsonRecord
  /** The members of the payload that the answer repeats. One of them must be unique to this question. */
  readonly repeated: readonly string[]
  /** How long the answer may take, in milliseconds. */
  readonly patience: number
}

const mostTries = 3

/** Sends questions that the chat service answers with a separate event. Must be called in the account's context. */
export class ChatQuestions {
  constructor(
    private readonly sessions: SocketSessionManager,
    private readonly cooldowns: Pick<ChatCooldownService, 'keep'>,
  ) {}

  /**
   * Sends a question and returns its answer. If the service is busy, asks again (see `afterPauses`). Throws as
   * `SendTransport.send` if the service refuses, a `TimeoutError` if no answer comes, and an `ObsoleteWorkException` if
   * the connection ends, because synchronisation begins anew on the next one.
   */
  ask(question: ChatQuestion): Promise<JsonRecord> {
    return this.afterPauses(() => this.askOnce(question))
  }

  /**
   * Calls `attempt`, which asks something, as soon as the account may ask. If the service is busy, calls it again, up
   * to two times, after the pause that the service demands; the account's other questions wait as well.
   */
  async afterPauses<T>(attempt: () => Promise<T>): Promise<T> {
    for (let tries = 1; ; tries++) {
      try {
        return await this.cooldowns.keep(AccountContext.currentId, 'sync', attempt)
      } catch (error) {
        if (this.sessions.getOrCreateSession().state !== 'connected') throw new ObsoleteWorkException()
        const isBusy = error instanceof SocketPushException && error.retryableRejection
        if (!isBusy || tries === mostTries) throw error
      }
    }
  }

  /** As `ask`, but without regard to pauses. */
  askOnce({ event, payload, repeated, patience }: ChatQuestion): Promise<JsonRecord> {
    const accountId = AccountContext.currentId
    const session = this.sessions.getOrCreateSession()
    const isAnswer = (answer: JsonRecord) =>
      (answer.forUserId ?? accountId) === accountId &&
      repeated.every((name) => answer[name] === payload[name])
    const answer = session.incomingEvents.pipe(
      map((incoming) => incoming.payload),
      filter(isAnswer),
    )
    const end = session.connectionStateStream.pipe(
      map(() => {
        throw new ObsoleteWorkException()
      }),
    )
    const sending = defer(() => session.send({ topic: `user:${accountId}`, event, payload })).pipe(
      ignoreElements(),
      catchError((error) => {
        // On a slow line, the reply to the push can wait behind large frames for too long. The answer may still come.
        const isLate =
          error instanceof SocketPushException && error.outcomeUnknown && error.reason === 'timeout'
        if (isLate) return EMPTY
        throw error
      }),
    )
    return firstValueFrom(merge(answer, end, sending).pipe(timeout({ first: patience })))
  }
}
