import type { Subscription } from 'rxjs'
import type { SocketAccount } from '@/application/socket/account_workers'
import { GatedWork } from '@/application/socket/gated_work'
import { SocketPushException } from '@/application/socket/socket_push_exception'
import type { SyncServices } from '@/application/socket/sync_services'
import { AccountContext } from '@/core/context/account_context'
import type { JsonReader, JsonRecord } from '@/core/json/json_reader'
import type { ChatCommandRepository } from '@/domain/chat/chats/chat_command_repository'
import type { Conversation } from '@/domain/chat/chats/conversation'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import type { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import { ObsoleteWorkException, whileCurrent } from '@/platform/promises/while_current'
import type { ReceivedPrivateMessageUseCase } from '../messages/received_private_message_use_case'
import { type DeliveryAnswer, readDeliveredThrough, readDeliveryAnswer } from './delivery_answers'
import type { OrdinaryDeliveryStore } from './ordinary_delivery_store'
import { RecoveryBudget, type RecoveryShare } from './recovery_budget'

export interface DeliveryServices extends SyncServices {
  readonly store: OrdinaryDeliveryStore
  readonly commands: Pick<ChatCommandRepository, 'hasUnresolvedControl'>
  readonly received: Pick<ReceivedPrivateMessageUseCase, 'receiveWaiting'>
  readonly messages: Pick<PrivateMessageRepository, 'getUnreadCount'>
}

const atOnce = 4
/** The size of a page. If a conversation has this many unread messages, the others can wait until they are read. */
const mostMessages = 100
/** Stops after this many pages that add no unread message: none was found, or the user has read them already. */
const mostIdlePages = 9
const maxBytes: Record<RecoveryShare, number> = { usual: 1_833_984, whole: 8_125_440 }

/**
 * Fetches the messages that wait on the server for one account, except for timed ones, and acknowledges all that have
 * arrived.
 */
export class AccountDeliveries {
  readonly confirming: GatedWork
  private readonly recovering: GatedWork
  private readonly waiting = new Set<string>()
  private readonly underWay = new Map<string, Promise<boolean>>()
  private readonly budget = new RecoveryBudget()
  /** The peers whose waiting messages were fetched on this connection, as far as they are needed for now. */
  private caughtUp = new Set<string>()
  private readonly connections: Subscription

  constructor(
    private readonly account: SocketAccount,
    private readonly services: DeliveryServices,
  ) {
    const states = AccountContext.run(account.id, () => services.gate.stateStream)
    this.connections = states.subscribe((state) => {
      if (state !== 'open') this.caughtUp = new Set()
    })
    this.confirming = new GatedWork(services, account, 'OrdinaryDelivery.confirm', () => this.confirmAll())
    this.recovering = new GatedWork(services, account, 'OrdinaryDelivery.recover', () => this.recoverAll())
  }

  recover(peerIds: readonly string[]): void {
    for (const peerId of peerIds) this.waiting.add(peerId)
    this.recovering.run()
  }

  async recoverNow(peerId: string): Promise<void> {
    const conversation = { accountId: this.account.id, peerId }
    const { store } = this.services
    const isWaiting =
      (await store.hasPendingConversation(conversation)) || (await store.continuation(conversation)) !== null
    const isDone = !isWaiting || !this.confirming.isOpen || (await this.succeeds(this.fetch(peerId)))
    if (!isDone) this.recover([peerId])
  }

  close(): void {
    this.connections.unsubscribe()
    this.confirming.close()
    this.recovering.close()
  }

  /** Returns whether any peers are left to be tried again. */
  private async recoverAll(): Promise<boolean> {
    await this.sideBySide([...this.waiting], async (peerId) => {
      if (await this.succeeds(this.fetch(peerId))) this.waiting.delete(peerId)
    })
    return this.waiting.size > 0
  }

  /** Works on a few items at a time, begun in the given order. */
  private async sideBySide<Item>(items: readonly Item[], work: (item: Item) => Promise<void>): Promise<void> {
    const left = [...items]
    const goOn = async (): Promise<void> => {
      for (let item = left.shift(); item !== undefined; item = left.shift()) await work(item)
    }
    await Promise.all(Array.from({ length: atOnce }, goOn))
  }

  /**
   * Reports an error and returns false, so that one failing peer does not hold up the others. Throws only an
   * `ObsoleteWorkException`.
   */
  private async succeeds(work: Promise<boolean>): Promise<boolean> {
    try {
      return await work
    } catch (error) {
      if (error instanceof ObsoleteWorkException) throw error
      this.services.guard.capture(error, 'OrdinaryDelivery')
      return false
    }
  }

  /**
   * Fetches the peer's messages that wait for this device. Returns false while the server does not know yet that the
   * user has cleared the conversation: the waiting messages may be the cleared ones.
   */
  private fetch(peerId: string): Promise<boolean> {
    const running = this.underWay.get(peerId)
    if (running) return running
    const { caughtUp } = this
    const fetching = this.fetchPages({ accountId: this.account.id, peerId })
      .then((isFetched) => {
        if (isFetched) caughtUp.add(peerId)
        return isFetched
      })
      .finally(() => this.underWay.delete(peerId))
    this.underWay.set(peerId, fetching)
    return fetching
  }

  private async fetchPages(conversation: Conversation): Promise<boolean> {
    const { commands, messages, store } = this.services
    const still = whileCurrent(() => this.confirming.isOpen)
    let continuation = await still(store.continuation(conversation))
    let share: RecoveryShare = 'usual'
    let unread = await still(messages.getUnreadCount(conversation))
    for (let idlePages = 0; idlePages < mostIdlePages; ) {
      if (await still(commands.hasUnresolvedControl(conversation))) return false
      const place = { continuation, limit: mostMessages, maxBytes: maxBytes[share] }
      const page = await still(this.budget.use(share, () => this.fetchPage(conversation, place)))
      if (page.continuation === null) return true
      if (page.messages.length === 0 && page.isByteLimited) {
        if (share === 'whole') throw new Error('Delivery envelope exceeds the wide response bound')
        share = 'whole'
        continue
      }
      share = 'usual'
      continuation = page.continuation
      const before = unread
      unread = await still(messages.getUnreadCount(conversation))
      if (unread >= mostMessages) return true
      if (unread === before) idlePages++
    }
    return true
  }

  /** Requests a page and stores it. If the server refuses the stored continuation, requests the first page instead. */
  private async fetchPage(
    conversation: Conversation,
    place: { readonly continuation: string | null; readonly limit: number; readonly maxBytes: number },
  ): Promise<DeliveryAnswer> {
    const { received, store, turns } = this.services
    const { continuation } = place
    try {
      const page = await this.ask(conversation, 'page', place, readDeliveryAnswer)
      const { messages, throughMessageId, frontier } = page
      const firstMessageId = messages.find((message) => message !== null)?.messageId ?? null
      const positions = { firstMessageId, throughMessageId, frontier, continuation: page.continuation }
      const delivery = {
        page: { ...conversation, ...positions },
        isCurrent: () => this.confirming.isOpen,
      }
      await turns.take(() => received.receiveWaiting(conversation.accountId, messages, delivery))
      this.confirming.run()
      return page
    } catch (error) {
      const isLost = error instanceof SocketPushException && error.reason === 'invalid_delivery_continuation'
      if (!isLost || continuation === null) throw error
      await store.discardContinuation(conversation, continuation)
      return this.fetchPage(conversation, { ...place, continuation: null })
    }
  }

  /** Returns whether any conversations are left to be tried again. */
  private async confirmAll(): Promise<boolean> {
    const { store } = this.services
    const still = whileCurrent(() => this.confirming.isOpen)
    const left = new Set<string>()
    for (;;) {
      const pending = await still(store.pending(this.account.id))
      const owed = pending.filter(({ peerId }) => !left.has(peerId))
      if (owed.length === 0) return left.size > 0
      await this.sideBySide(owed, async ({ peerId, messageId }) => {
        const confirming = this.confirm({ accountId: this.account.id, peerId }, messageId)
        if (!(await still(this.succeeds(confirming)))) left.add(peerId)
      })
    }
  }

  /** Acknowledges everything up to the message. So older messages that still wait on the server are fetched first. */
  private async confirm(conversation: Conversation, lastDeliveredMessageId: string): Promise<boolean> {
    const { peerId } = conversation
    if (!this.caughtUp.has(peerId) && !(await this.fetch(peerId))) return false
    const through = await this.ask(conversation, 'ack', { lastDeliveredMessageId }, readDeliveredThrough)
    if (MessagePosition.compare(through, lastDeliveredMessageId) < 0) {
      throw new Error('Delivery response does not cover acknowledged position')
    }
    await this.services.store.applyFrontier(conversation, through)
    return true
  }

  private async ask<T>(
    { peerId: peerUserId }: Conversation,
    operation: 'page' | 'ack',
    details: JsonRecord,
    read: JsonReader<T>,
  ): Promise<T> {
    const answer = await this.services.questions.ask({
      event: 'ordinary.delivery.request',
      payload: { requestId: crypto.randomUUID(), peerUserId, operation, ...details },
      repeated: ['requestId', 'peerUserId', 'operation'],
      // A page holds up to 100 messages, and arrives as one frame.
      patience: 40_000,
    })
    return read(answer)
  }
}
