import { randomUUID } from 'node:crypto'
import { PushRefusal } from '../frame/chat_socket.ts'
import { FieldError } from '../frame/fields.ts'
import type { Frame } from '../frame/service.ts'
import type { Listener } from '../frame/socket_connection.ts'
import { setBlocked } from '../services/chat/blocks.ts'
import { deleteMessage, editMessage } from '../services/chat/changes.ts'
import { conversationBetween, conversationsOf, findMessage } from '../services/chat/conversations.ts'
import type { Message } from '../services/chat/message.ts'
import { sendMessage } from '../services/chat/sending.ts'
import { timeOf } from '../services/chat/time_id.ts'
import { introduce } from '../services/profiles.ts'
import { answerMessage, type ReadMessage, readMessage } from './answers.ts'
import { nameOf, smallTalk } from './crowd.ts'
import { friend } from './first_people.ts'
import { Letters } from './letters.ts'

interface Manner {
  /** Who says it; the friend when absent. */
  from?: string
  type?: Message['type']
  ttlSeconds?: number
  /** The message that is quoted. */
  replyTo?: string
}

/**
 * People who live in the services and have no device: a friend who is there from the start, and as many others as
 * a test wants. They answer what they are written, and write what they are told to.
 */
export class Residents {
  /** What clients have written to them, oldest first. */
  readonly read: ReadMessage[] = []
  /** Milliseconds between the steps of an answer. */
  moment = 400
  private readonly present = new Map<string, { listener: Listener; leaving: AbortController }>()
  private readonly letters: Letters

  constructor(private readonly frame: Frame) {
    this.letters = new Letters(frame.state, frame.now)
    this.moveIn(friend)
    for (const residentId of this.letters.writers) this.come(residentId)
  }

  /** Online again; what was written meanwhile gets its answers now. */
  come(residentId: string) {
    if (this.present.has(residentId)) return
    const { state, socket } = this.frame
    const listener: Listener = {
      userId: residentId,
      send: (event, { messageId, senderUserId }) => {
        if (event !== 'receive.message') return
        const conversation = conversationBetween(state, residentId, String(senderUserId))
        const message = findMessage(conversation, String(messageId))
        if (message) this.answer(message)
      },
    }
    this.present.set(residentId, { listener, leaving: new AbortController() })
    socket.attach(listener)
    for (const { messages } of conversationsOf(state, residentId)) {
      for (const message of messages) {
        if (message.receiverId === residentId && message.seenAt === null) this.answer(message)
      }
    }
  }

  /** Offline and silent. */
  leave(residentId: string) {
    const presence = this.present.get(residentId)
    if (!presence) return
    this.present.delete(residentId)
    presence.leaving.abort()
    this.frame.socket.detach(presence.listener)
  }

  /** Writes to somebody; media are said as the text that describes them. The answer is the message's id. */
  say(
    to: string,
    text: string,
    { from = friend.id, type = 'text', ttlSeconds, replyTo }: Manner = {},
  ): string {
    const value = this.letters.write({ residentId: from, peerId: to }, text, ttlSeconds)
    const quoted = replyTo === undefined ? null : this.find(from, to, replyTo)
    const reply = quoted && {
      messageId: quoted.id,
      senderId: quoted.senderId,
      messageType: quoted.type,
      value: quoted.ttlSeconds === null ? quoted.value : undefined,
      sendDateTime: timeOf(quoted.id),
    }
    const content = { type, value, reply, ttlSeconds: ttlSeconds ?? null }
    return sendMessage(this.frame, { senderId: from, receiverId: to, ...content }).id
  }

  edit(to: string, messageId: string, text: string, from: string = friend.id) {
    const { value, revision } = this.find(from, to, messageId)
    const edited = this.letters.rewrite({ residentId: from, peerId: to }, value, text)
    editMessage(this.frame, [from, to], { messageId, expectedRevision: revision, value: edited })
  }

  delete(to: string, messageId: string, from: string = friend.id) {
    deleteMessage(this.frame, [from, to], messageId)
  }

  /** Lets many people write many messages, in turn and a minute apart. The answer names the people. */
  fillInbox(to: string, { people, messages }: { people: number; messages: number }): string[] {
    const writers = Array.from({ length: people }, (_, index) => {
      const id = randomUUID()
      this.moveIn({ id, name: nameOf(index), userName: null, bio: null })
      return id
    })
    const present = this.frame.now()
    for (let index = 0; index < messages; index += 1) {
      const from = writers[index % people] ?? friend.id
      const value = this.letters.write({ residentId: from, peerId: to }, smallTalk(index))
      const sentAt = present - (messages - index) * 60_000
      sendMessage(this.frame, {
        senderId: from,
        receiverId: to,
        type: 'text',
        value,
        ttlSeconds: null,
        sentAt,
      })
    }
    for (const writer of writers) this.come(writer)
    return writers
  }

  block(userId: string, isBlocked: boolean, from: string = friend.id) {
    setBlocked(this.frame, from, userId, isBlocked)
  }

  close() {
    for (const residentId of [...this.present.keys()]) this.leave(residentId)
  }

  private moveIn({
    id,
    ...profile
  }: {
    id: string
    name: string
    userName: string | null
    bio: string | null
  }) {
    const { accounts, state, now } = this.frame
    if (accounts.find(id)) return
    // Without a number nobody can sign in as them.
    accounts.create('', id)
    introduce(state, id, profile, now())
    this.letters.register(id)
  }

  private find(from: string, to: string, messageId: string): Message {
    const message = findMessage(conversationBetween(this.frame.state, from, to), messageId)
    if (!message) throw new FieldError(`No message ${messageId} between ${from} and ${to}`)
    return message
  }

  private async answer(message: Message) {
    const presence = this.present.get(message.receiverId)
    if (!presence) return
    const read = readMessage(this.frame, this.letters, message)
    this.read.push(read)
    const { signal } = presence.leaving
    try {
      await answerMessage(this.frame, this.letters, message, { text: read.text, moment: this.moment, signal })
    } catch (error) {
      // Gone meanwhile, or blocked: people then simply fall silent.
      if (!signal.aborted && !(error instanceof PushRefusal)) this.frame.print(`No answer: ${error}`)
    }
  }
}
