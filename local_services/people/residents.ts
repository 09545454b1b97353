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
  /** The id of the resident who writes; the friend if absent. */
  from?: string
  type?: Message['type']
  ttlSeconds?: number
  /** The id of the quoted message. */
  replyTo?: string
}

interface Enclosure {
  type: 'image' | 'video' | 'voice'
  content: Uint8Array
  /** With its extension. */
  fileName: string
  mimeType: string
  /** Further properties that clients send with such a file: its dimensions, its duration, a blur hash. */
  about: Record<string, unknown>
}

/**
 * The residents: simulated people who live in the services and have no device. There is a friend from the start, and
 * tests can add as many others as they need. Residents answer the messages that they get, and write what tests tell
 * them to.
 */
export class Residents {
  /** The messages that residents have received since the services were started, in this order. */
  readonly read: ReadMessage[] = []
  readonly letters: Letters
  private readonly present = new Map<string, Resident>()
  /** All residents by their ids, including those who are away. */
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

  /** Takes a resident offline, who does not answer until `come` is called. */
  leave(residentId: string) {
    this.present.get(residentId)?.leave()
    this.present.delete(residentId)
    this.register.set(residentId, { isAway: true })
  }

  /** Sends a message and returns its id. For media, `text` is the JSON that describes the file. */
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

  /** Sends a file, whose content is not encrypted, and returns the id of its message. */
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

  /** Returns the messages that a user has sent to a resident, without deleted ones and with their current texts. */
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

  /** Creates new residents, who write to a user in turn, one message a minute up to now. Returns their ids. */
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
    // Nobody can sign in to an account without a phone number.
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
