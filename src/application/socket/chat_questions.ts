import { defer, filter, firstValueFrom, ignoreElements, map, merge, timeout } from 'rxjs'
import type { ChatCooldownService } from '@/application/chat/sending/chat_cooldown_service'
import { AccountContext } from '@/core/context/account_context'
import type { JsonRecord } from '@/core/json/json_reader'
import { ObsoleteWorkException } from '@/platform/promises/while_current'
import { SocketPushException } from './socket_push_exception'
import type { SocketSessionManager } from './socket_session_manager'

export interface ChatQuestion {
  readonly event: string
  readonly payload: JsonRecord
  /** The members that the answer repeats; one of them names this question alone. */
  readonly repeated: readonly string[]
  /** How long the answer may take. */
  readonly patience: number
}

const mostTries = 3

/** Asks the chat service for what it answers with an event of its own, in the context of the account that asks. */
export class ChatQuestions {
  constructor(
    private readonly sessions: SocketSessionManager,
    private readonly cooldowns: Pick<ChatCooldownService, 'keep'>,
  ) {}

  /**
   * A service that is busy is asked again, after the pause that it wants: all questions keep that. Throws as
   * `SendTransport.send`, a `TimeoutError` when no answer comes, and an `ObsoleteWorkException` when the connection
   * ends: the next one begins anew.
   */
  async ask(question: ChatQuestion): Promise<JsonRecord> {
    for (let tries = 1; ; tries++) {
      try {
        const ask = () => this.askOnce(question)
        return await this.cooldowns.keep(AccountContext.currentId, 'sync', ask)
      } catch (error) {
        if (this.sessions.getOrCreateSession().state !== 'connected') throw new ObsoleteWorkException()
        const isBusy = error instanceof SocketPushException && error.retryableRejection
        if (!isBusy || tries === mostTries) throw error
      }
    }
  }

  private askOnce({ event, payload, repeated, patience }: ChatQuestion): Promise<JsonRecord> {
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
    const sending = defer(() => session.send({ topic: `user:${accountId}`, event, payload }))
    return firstValueFrom(
      merge(answer, end, sending.pipe(ignoreElements())).pipe(timeout({ first: patience })),
    )
  }
}
