import type { ConversationCommand, DeleteCommand } from '@/domain/chat/chats/chat_command'
import { emptyChat, noPreview, previewOfMessage } from '@/domain/chat/chats/chat_preview'
import { emptySyncState } from '@/domain/chat/history/conversation_sync_state'
import { payloadToJsonText, plainPayload } from '@/domain/chat/messages/payload_message'
import { createPrivateMessage, type PrivateMessage } from '@/domain/chat/messages/private_message'
import {
  accountId,
  conversation,
  messageId,
  peerId,
  sentAt,
} from '@/infrastructure/database/test/sample_messages'
import type { Clock, Repositories } from './message_repositories'

/** A message as the server has it. */
export interface Written {
  readonly id: string
  readonly n: number
  readonly isOwn: boolean
  /** The local id on this device; null if the message was written elsewhere. */
  readonly localId: number | null
  readonly ttlSeconds: number | null
  revision: number
  seenAt: number | null
  isDeleted: boolean
}

/** Something that the server tells the device. It can arrive late, repeatedly, and before earlier news. */
export interface News {
  readonly name: string
  readonly arrive: (repositories: Repositories) => Promise<unknown>
}

export const textOf = (revision: number) => `revision ${revision}`

/** Simulates a server with one conversation. Its news can be delivered in any order. */
export class TalkativeServer {
  readonly messages: Written[] = []
  readonly news: News[] = []
  /** The ids of messages that the device knows to be deleted or cleared. */
  readonly gone = new Set<string>()
  private cleared = 0
  private readonly obeyed = new Set<string>()

  constructor(
    private readonly namespace: string,
    private readonly clock: Clock,
  ) {}

  /** The messages that were neither deleted nor cleared for everyone. */
  get remaining(): Written[] {
    return this.messages.slice(this.cleared).filter(({ isDeleted }) => !isDeleted)
  }

  /** The answers to the user's changes for everyone. */
  get answers(): readonly News[] {
    return this.news.filter(({ name }) => /^(consent|refusal)/.test(name))
  }

  receive(message: Pick<Written, 'isOwn' | 'localId' | 'ttlSeconds'>): void {
    const { localId } = message
    const known = this.messages.find((other) => localId !== null && other.localId === localId)
    const written = known ?? this.add(message)
    if (localId !== null) this.acknowledge(written, localId)
    // Sometimes the server also sends an own message back to the device that wrote it, as if to another device.
    if (localId === null || this.messages.length % 3 === 0) {
      const copy = toMessage(written)
      this.tell(`message ${written.n}`, ({ incoming }) => incoming.persistIncoming(accountId, [copy]))
    }
  }

  edit(message: Written): void {
    message.revision++
    const { id, n, revision: messageRevision } = message
    const value = payloadToJsonText(plainPayload(textOf(messageRevision)))
    const edit = {
      action: 'edit',
      eventId: null,
      messageId: id,
      messageRevision,
      value,
      editedAt: 1,
    } as const
    this.tell(`edit ${messageRevision} of ${n}`, ({ mutations }) => mutations.apply(conversation, [edit]))
  }

  delete(message: Written): void {
    message.isDeleted = true
    const deletion = { action: 'delete', eventId: null, messageId: message.id } as const
    this.tell(`deletion of ${message.n}`, async ({ mutations }) => {
      await mutations.apply(conversation, [deletion])
      this.gone.add(message.id)
    })
  }

  clear(): void {
    const ids = this.messages.map(({ id }) => id)
    const boundary = ids.at(-1)
    if (!boundary) return
    this.cleared = ids.length
    const eventId = messageId(5000 + this.news.length)
    this.tell(`clearance of ${ids.length} messages`, async ({ mutations }) => {
      await mutations.applyConversationChanges(accountId, [
        { action: 'clear', eventId, boundary, peerUserId: peerId },
      ])
      for (const id of ids) this.gone.add(id)
    })
  }

  /** Carries out or refuses a user's change for everyone: only once, even if the command is repeated. */
  obey(command: DeleteCommand | ConversationCommand, isRefused: boolean, onRefused: () => void): void {
    const { requestId } = command
    if (this.obeyed.has(requestId)) return
    this.obeyed.add(requestId)
    if (isRefused) {
      this.tell(`refusal to ${command.action}`, async ({ commands }) => {
        const isOpen = (await commands.pending(accountId)).some((open) => open.requestId === requestId)
        await commands.reject(accountId, requestId, 'refused')
        if (isOpen) onRefused()
      })
      return
    }
    const told = this.news.length
    if (command.action === 'delete') {
      const message = this.messages.find(({ id }) => id === command.messageId)
      if (message) this.delete(message)
    } else this.clear()
    const done = this.news[told]
    this.tell(`consent to ${command.action}`, async (repositories) => {
      await done?.arrive(repositories)
      await repositories.commands.settle(accountId, requestId)
    })
  }

  /** The peer looks at the conversation: ordinary messages are seen in ranges, timed ones one by one. */
  showToPeer(): void {
    const own = this.messages.filter(({ isOwn }) => isOwn)
    const [first, last] = [own[0], own.at(-1)]
    if (!first || !last) return
    const seenAt = this.clock.now()
    for (const { id, n } of own.filter((message) => message.ttlSeconds && !message.seenAt)) {
      const receipt = { ...conversation, messageId: id, seenAt, liveReceiptArrivalMillis: null }
      this.tell(`receipt for ${n}`, ({ receipts }) => receipts.applyOutgoingTimedSeen(receipt))
    }
    for (const message of own) message.seenAt ??= seenAt
    const sides = { senderUserId: accountId, receiverUserId: peerId, forUserId: accountId }
    const range = { ...sides, fromMessageId: first.id, toMessageId: last.id }
    this.tell(`receipts up to ${last.n}`, ({ receipts }) => receipts.applyOrdinarySeenRange(range, seenAt))
  }

  /** Sends all remaining messages that are not timed, in one page of history. */
  tellHistory(): void {
    const page = this.remaining.filter(({ ttlSeconds }) => ttlSeconds === null)
    const messages = page.map((message) => ({
      ...toMessage(message),
      clientKey: message.localId === null ? null : `${this.namespace}:${message.localId}`,
    }))
    const [lower, upper] = [page[0]?.id, page.at(-1)?.id]
    const state = {
      ...emptySyncState(this.namespace),
      ranges: lower && upper ? [[lower, upper] as const] : [],
    }
    this.tell(`history with ${page.length} messages`, async ({ sync }) => {
      const request = { ...conversation, sessionId: crypto.randomUUID() }
      await sync.startHistoryRequest({
        ...request,
        epoch: '',
        expectedHead: null,
        mode: 'latest',
        snapshot: null,
      })
      const evidence = { reachedHead: true, head: null }
      await sync.reconcileHistory({ ...request, pageIndex: 0, messages, state, evidence }, () => true)
    })
  }

  /** Sends the conversation's entry in the inbox. `expectedVersion`: the chat's version at the time of the request. */
  tellInbox(expectedVersion: number): void {
    const newest = this.remaining.at(-1)
    const shown = newest ? { ...previewOfMessage(toMessage(newest)), typeLocalId: null } : noPreview
    const chat = {
      ...emptyChat(accountId, peerId),
      ...shown,
      headMessageId: this.messages.at(-1)?.id ?? null,
    }
    this.tell(`inbox with ${newest?.n ?? 'nothing'}`, ({ chats }) =>
      chats.mergeRecoveredChats([{ chat, expectedVersion }]),
    )
  }

  private acknowledge({ id, n }: Written, localId: number): void {
    const ack = { accountId, localId, messageId: id, sentAt: sentAt(n), receiverId: peerId }
    this.tell(`acknowledgement of ${n}`, ({ outbound }) =>
      outbound.confirmSendAck({ ...ack, clientKeyNamespace: this.namespace }),
    )
  }

  private add(message: Pick<Written, 'isOwn' | 'localId' | 'ttlSeconds'>): Written {
    const n = 3 * (this.messages.length + 1)
    const written = { ...message, id: messageId(n), n, revision: 0, seenAt: null, isDeleted: false }
    this.messages.push(written)
    return written
  }

  private tell(name: string, arrive: News['arrive']): void {
    this.news.push({ name, arrive })
  }
}

/** Returns the message as it is now. Later changes are separate news. */
function toMessage({ id, n, isOwn, revision, seenAt, ttlSeconds }: Written): PrivateMessage {
  return createPrivateMessage({
    userAccountId: accountId,
    messageId: id,
    senderId: isOwn ? accountId : peerId,
    receiverId: isOwn ? peerId : accountId,
    type: 'text',
    payload: plainPayload(textOf(revision), ttlSeconds),
    sentAt: sentAt(n),
    status: seenAt ? 'seen' : 'sentSuccess',
    seenAt,
    revision,
  })
}
