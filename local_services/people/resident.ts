import { setTimeout as wait } from 'node:timers/promises'
import { PushRefusal } from '../frame/chat_socket.ts'
import type { Frame } from '../frame/service.ts'
import type { Listener } from '../frame/socket_connection.ts'
import type { Payload } from '../frame/socket_frame.ts'
import { conversationBetween, conversationsOf, findMessage } from '../services/chat/conversations.ts'
import { isTimed, type Message } from '../services/chat/message.ts'
import { confirmMessages, markRangeSeen } from '../services/chat/receipts.ts'
import { sendMessage } from '../services/chat/sending.ts'
import type { Letters } from './letters.ts'

/** A message that a client has sent to a resident, as the resident could decrypt it. */
export interface ReadMessage {
  readonly messageId: string
  readonly senderId: string
  readonly receiverId: string
  readonly type: Message['type']
  /**
   * Null if the text could not be decrypted. Then the message is damaged, and other clients cannot decrypt it either.
   */
  readonly text: string | null
  readonly quote: string | null
}

/** What all residents have in common. */
interface House {
  readonly letters: Letters
  readonly read: ReadMessage[]
  readonly moment: number
}

/** A simulated person without a device, who answers messages while online. */
export class Resident implements Listener {
  private leaving = new AbortController()

  constructor(
    readonly userId: string,
    private readonly frame: Frame,
    private readonly house: House,
  ) {}

  /** Goes online, and answers the messages that have not been seen yet. */
  come() {
    this.leaving = new AbortController()
    this.frame.socket.attach(this)
    for (const { messages } of conversationsOf(this.frame.state, this.userId)) {
      for (const message of messages) {
        if (message.receiverId === this.userId && message.seenAt === null) this.hear(message)
      }
    }
  }

  /** Goes offline, and stops answering. */
  leave() {
    this.leaving.abort()
    this.frame.socket.detach(this)
  }

  send(event: string, { messageId, senderUserId }: Payload) {
    if (event !== 'receive.message') return
    const conversation = conversationBetween(this.frame.state, this.userId, String(senderUserId))
    const message = findMessage(conversation, String(messageId))
    if (message) this.hear(message)
  }

  private async hear(message: Message) {
    const read = this.open(message)
    this.house.read.push(read)
    const { signal } = this.leaving
    try {
      await this.answer(message, read.text, signal)
    } catch (error) {
      // Residents who have gone offline or were blocked do not answer, which is no error.
      if (!signal.aborted && !(error instanceof PushRefusal)) this.frame.print(`No answer: ${error}`)
    }
  }

  open({ id: messageId, senderId, receiverId, type, value, reply }: Message): ReadMessage {
    const open = (authorId: string, sealed: string) => {
      try {
        const pair = { residentId: this.userId, peerId: senderId }
        return this.house.letters.read(pair, authorId, sealed)
      } catch (error) {
        this.frame.print(`Message ${messageId} from ${senderId} cannot be opened: ${error}`)
        return null
      }
    }
    const quote = reply?.value === undefined ? null : open(reply.senderId, reply.value)
    return { messageId, senderId, receiverId, type, text: open(senderId, value), quote }
  }

  /** Confirms that the message has arrived and was seen, shows that the resident is typing, and sends an answer. */
  private async answer(message: Message, text: string | null, signal: AbortSignal) {
    const { id, senderId: peerId } = message
    const pause = async () => {
      await wait(this.house.moment, undefined, { ref: false })
      signal.throwIfAborted()
    }
    const act = (type: string) => {
      const action = { senderUserId: this.userId, receiverUserId: peerId, type }
      this.frame.socket.send(peerId, 'receive.message.action', action)
    }

    const arrived = { event: 'delivery.message', messageIds: [id], isSeen: false }
    confirmMessages(this.frame, this, peerId, arrived)
    await pause()
    if (isTimed(message)) {
      const seen = { event: 'seen.message', messageIds: [id], isSeen: true }
      confirmMessages(this.frame, this, peerId, seen)
    } else {
      markRangeSeen(this.frame, this.userId, peerId, { fromMessageId: id, toMessageId: id })
    }
    await pause()
    act('typing')
    await pause()
    act('stop')
    const words = text === null ? 'پیامت رسید، ولی نتوانستم بازش کنم.' : answers[message.type](text)
    const value = this.house.letters.answer({ residentId: this.userId, peerId }, message.value, words)
    const answer = {
      senderId: this.userId,
      receiverId: peerId,
      type: 'text',
      value,
      ttlSeconds: null,
    } as const
    sendMessage(this.frame, answer)
  }
}

const answers = {
  text: (text: string) => `پیامت رسید: «${text.length > 40 ? `${text.slice(0, 40)}…` : text}»`,
  voice: () => 'صدایت را شنیدم.',
  image: () => 'عکست را دیدم، قشنگ بود!',
  video: () => 'ویدیویت را دیدم.',
}
