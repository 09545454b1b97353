import { AccountContext } from '@/core/context/account_context'
import type { MessageActionType } from '@/domain/chat/messages/message_action_type'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'

type Action = Exclude<MessageActionType, 'stop'>

/** The last thing that the peer was told, and when. */
interface Told {
  readonly type: MessageActionType
  readonly at: number
}

/** In milliseconds. The peer's device shows an action for three seconds, and the transfer can take another one. */
const forgottenAfter = 4_000
const repeatedAfter = 2_000
const tick = 1_000
const typingEndsAfter = 4_000

/** Returns which of several actions the peer is told: the latest one, but typing only if there is no other. */
function dominantAction(actions: readonly Action[]): Action | null {
  return actions.findLast((action) => action !== 'typing') ?? actions.at(-1) ?? null
}

export function shouldTell(type: MessageActionType, told: Told | null, now: number): boolean {
  const isRecent = told !== null && told.type !== 'stop' && now - told.at < forgottenAfter
  if (type === 'stop') return isRecent
  return !isRecent || told.type !== type || now - told.at >= repeatedAfter
}

/** Tells the peer what the user is just doing: typing, recording, or sending a file. */
export class OngoingActions {
  private readonly held = new Map<symbol, Action>()
  private told: Told | null = null
  private ticker: ReturnType<typeof setInterval> | undefined
  private typing: { readonly end: () => void; timer: ReturnType<typeof setTimeout> } | null = null

  constructor(
    private readonly chat: Pick<ChatContext, 'conversation' | 'own'>,
    private readonly services: Pick<ChatServices, 'requests'>,
  ) {
    chat.own(() => {
      this.held.clear()
      this.stopTyping()
      this.tell()
    })
  }

  /** Starts an action. It lasts until the returned function is called, or the chat is closed. */
  begin(action: Action): () => void {
    const name = Symbol(action)
    this.held.set(name, action)
    this.tell()
    return () => {
      if (this.held.delete(name)) this.tell()
    }
  }

  /** To be called whenever the user has typed something. Typing ends by itself if nothing more follows. */
  type(): void {
    clearTimeout(this.typing?.timer)
    const timer = setTimeout(() => this.stopTyping(), typingEndsAfter)
    if (this.typing) this.typing.timer = timer
    else this.typing = { end: this.begin('typing'), timer }
  }

  stopTyping(): void {
    clearTimeout(this.typing?.timer)
    this.typing?.end()
    this.typing = null
  }

  private tell(): void {
    const type = dominantAction([...this.held.values()]) ?? 'stop'
    if (type === 'stop') {
      clearInterval(this.ticker)
      this.ticker = undefined
    } else this.ticker ??= setInterval(() => this.tell(), tick)
    const now = performance.now()
    if (!shouldTell(type, this.told, now)) return
    this.told = { type, at: now }
    const { accountId, peerId } = this.chat.conversation
    // Without a connection the peer is not told, which does no harm.
    AccountContext.run(accountId, () => this.services.requests.action(peerId, type)).catch(() => {})
  }
}
