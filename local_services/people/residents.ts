import { randomUUID } from 'node:crypto'
import { extname } from 'node:path'
import { FieldError } from '../frame/fields.ts'
import type { Frame } from '../frame/service.ts'
import { setBlocked } from '../services/chat/blocks.ts'
import { conversationBetween, findMessage } from '../services/chat/conversations.ts'
import type { Message } from '../services/chat/message.ts'
import { deleteMessage, editMessage } from '../services/chat/message_changes.ts'
import { sendMessage } from '../services/chat/sending.ts'
import { timeOf } from '../services/chat/time_id.ts'
import { introduce } from '../services/profiles.ts'
import { storeFile } from '../services/stored_file.ts'
import { nameOf, smallTalk } from './crowd.ts'
import { friend } from './first_people.ts'
import { Letters } from './letters.ts'
import { type ReadMessage, Resident } from './resident.ts'

interface Newcomer {
  id: string
  name: string
  userName: string | null
  bio: string | null
}

interface Manner {
  /** Who says it; the friend when absent. */
  from?: string
  type?: Message['type']
  ttlSeconds?: number
  /** The message that is quoted. */
  replyTo?: string
}

interface Enclosure {
  type: 'image' | 'video' | 'voice'
  content: Uint8Array
  /** With its extension. */
  fileName: string
  mimeType: string
  /** What else a client tells of such a file: sides, seconds, a blur hash. */
  about: Record<string, unknown>
}

/**
 * People who live in the services and have no device: a friend who is there from the start, and as many others as
 * a test wants. They answer what they are written, and write what they are told to.
 */
export class Residents {
  /** What clients have written to them, oldest first. */
  readonly read: ReadMessage[] = []
  readonly letters: Letters
  private readonly present = new Map<string, Resident>()
  /** Who lives here, and is not away. */
  private readonly register: Map<string, { isAway: boolean }>

  constructor(
    private readonly frame: Frame,
    /** Milliseconds between the steps of an answer. */
    public moment = 400,
  ) {
    this.letters = new Letters(frame.state, frame.now)
    this.register = frame.state.table('residents')
    this.moveIn(friend)
    for (const [residentId, { isAway }] of this.register) if (!isAway) this.come(residentId)
  }

  come(residentId: string) {
    if (this.present.has(residentId)) return
    const resident = new Resident(residentId, this.frame, this)
    this.present.set(residentId, resident)
    this.register.set(residentId, { isAway: false })
    resident.come()
  }

  /** Offline and silent, until told to come back. */
  leave(residentId: string) {
    this.present.get(residentId)?.leave()
    this.present.delete(residentId)
    this.register.set(residentId, { isAway: true })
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

  /** Sends a file, which is not sealed itself. The answer is the message's id. */
  send(to: string, { type, about, ...given }: Enclosure, manner: Omit<Manner, 'type'> = {}): string {
    const { id, sessionId, size, mimeType, fileName } = storeFile(this.frame, {
      ...given,
      ownerId: manner.from ?? friend.id,
    })
    const description = {
      ...about,
      originalUniqueName: `${id}${extname(fileName)}`,
      displayName: fileName,
      fileId: id,
      uploadSessionId: sessionId,
      size,
      mimeType,
    }
    return this.say(to, JSON.stringify(description), { ...manner, type })
  }

  /** What is left of a client's messages to somebody here, with the words that they have by now. */
  sees(userId: string, residentId: string = friend.id): ReadMessage[] {
    const resident = this.present.get(residentId)
    if (!resident) throw new FieldError(`${residentId} is away`)
    const { messages } = conversationBetween(this.frame.state, residentId, userId)
    return messages.filter(({ senderId }) => senderId === userId).map((message) => resident.open(message))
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
  fillInbox(
    to: string,
    { people, messages, ttlSeconds }: { people: number; messages: number; ttlSeconds?: number },
  ): string[] {
    const writers = Array.from({ length: people }, (_, index) => {
      const id = randomUUID()
      this.moveIn({ id, name: nameOf(index), userName: null, bio: null })
      return id
    })
    const present = this.frame.now()
    for (let index = 0; index < messages; index += 1) {
      const from = writers[index % people] ?? friend.id
      const value = this.letters.write({ residentId: from, peerId: to }, smallTalk(index), ttlSeconds)
      const sentAt = present - (messages - index) * 60_000
      sendMessage(this.frame, {
        senderId: from,
        receiverId: to,
        type: 'text',
        value,
        ttlSeconds: ttlSeconds ?? null,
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
    for (const resident of this.present.values()) resident.leave()
  }

  private moveIn({ id, ...profile }: Newcomer) {
    const { accounts, state, now } = this.frame
    if (this.register.has(id)) return
    // Without a number nobody can sign in as them.
    accounts.create('', id)
    introduce(state, id, profile, now())
    this.letters.register(id)
    this.register.set(id, { isAway: false })
  }

  private find(from: string, to: string, messageId: string): Message {
    const message = findMessage(conversationBetween(this.frame.state, from, to), messageId)
    if (!message) throw new FieldError(`No message ${messageId} between ${from} and ${to}`)
    return message
  }
}
