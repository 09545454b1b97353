import { filter, merge, Subject, take, timer } from 'rxjs'
import type { DecryptedMessageResult } from '@/application/chat/encryption/decrypt_message_list_use_case'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import type { DecryptionStatus } from '@/domain/keys/envelope_opener'
import { MyKeyRotatedDomainEvent } from '@/domain/keys/my_key_rotated_domain_event'
import { PeerKeyUpdatedDomainEvent } from '@/domain/keys/peer_key_updated_domain_event'
import { within } from '@/platform/promises/within'
import type { MessageFilesCubit } from '@/presentation/shared/messages/message_files_cubit'
import { firstKeyPause, nextKeyPause } from '@/presentation/shared/messages/missing_key_pause'
import { type PrivateMessageViewModel, toPrivateMessageViewModel } from '../models/private_message_view_model'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'
import { QuotedMessages } from './quoted_messages'

/** Milliseconds that a page waits for keys if none of its messages can be decrypted yet. */
const patience = 1_000

/** Turns stored messages into those that the chat shows: decrypted, with their quotes, and with their files. */
export class OpenedMessages {
  /** The local ids of own timed files that the user has uncovered. */
  private readonly revealed = new Set<number>()
  private readonly quotes: QuotedMessages
  /**
   * The messages that no key on this device could decrypt, by local id. The value is false while the service is being
   * asked for their keys for the first time, and true afterwards.
   */
  private readonly keysAsked = new Map<number, boolean>()
  /** Emits the local ids of messages whose keys have been looked up, so that they are read again. */
  readonly openedLater = new Subject<ReadonlySet<number>>()

  constructor(
    private readonly chat: Pick<ChatContext, 'conversation' | 'own'>,
    private readonly files: Pick<MessageFilesCubit, 'show'>,
    private readonly services: Pick<ChatServices, 'messages' | 'decryption' | 'events'>,
  ) {
    this.quotes = new QuotedMessages(chat, services)
  }

  /** Uncovers an own timed file. This shows once `open` is called again with its message. */
  reveal(localId: number): void {
    this.revealed.add(localId)
  }

  async open(stored: readonly PrivateMessage[]): Promise<PrivateMessageViewModel[]> {
    if (stored.length === 0) return []
    const [openedHere, quoted] = await Promise.all([
      this.services.decryption.call(stored, { localOnly: true }),
      this.quotes.find(stored),
    ])
    const opened = openedHere.map((result) => this.withPending(result))
    const asking = this.askForKeys(stored.filter((_, index) => isPending(opened[index])))
    if (asking && opened.every(isPending)) {
      // Usually only the peer's first key is missing, and arrives in a moment. Waiting avoids a layout shift.
      await within(patience, asking).catch(() => {})
      return this.open(stored)
    }
    const messages = opened.map((result) => {
      const localId = result.message.id ?? 0
      const isRevealed = this.revealed.has(localId)
      return toPrivateMessageViewModel(result, { isRevealed, quoted: quoted.get(localId) })
    })
    const withFiles = opened.filter((_, index) => messages[index]?.media)
    if (withFiles.length > 0) void this.files.show(withFiles)
    return messages
  }

  private withPending(result: DecryptedMessageResult): DecryptedMessageResult {
    if (this.keysAsked.get(result.message.id ?? 0)) return result
    const { status, quoteStatus } = result
    const orPending = (one: DecryptionStatus) => (one === 'success' ? one : 'pending')
    return { ...result, status: orPending(status), quoteStatus: orPending(quoteStatus) }
  }

  /**
   * Fetches missing keys; returns null if none are missing, or if they were asked for before. Messages that can be
   * decrypted do not wait for this, because the service can take long for old keys.
   */
  private askForKeys(messages: readonly PrivateMessage[]): Promise<void> | null {
    const wanted = messages.filter(({ id }) => id !== null && !this.keysAsked.has(id))
    const localIds = wanted.flatMap(({ id }) => id ?? [])
    if (localIds.length === 0) return null
    for (const localId of localIds) this.keysAsked.set(localId, false)
    return this.fetchKeys(wanted, firstKeyPause)
  }

  private async fetchKeys(messages: readonly PrivateMessage[], pause: number): Promise<void> {
    const opened = await this.services.decryption.call(messages).catch(() => null)
    const localIds = new Set(messages.flatMap(({ id }) => id ?? []))
    // Fetched keys are stored, so these messages can be decrypted from now on. Any others now show why they cannot.
    for (const localId of localIds) this.keysAsked.set(localId, true)
    this.openedLater.next(localIds)
    const left = messages.filter((_, index) => !isOpen(opened?.[index]))
    if (left.length === 0) return
    // Tries again: the service may have been out of reach, or the user may still be restoring their own key here.
    const { accountId } = this.chat.conversation
    const { events } = this.services
    const newKeys = merge(events.on(MyKeyRotatedDomainEvent), events.on(PeerKeyUpdatedDomainEvent))
    const next = merge(timer(pause), newKeys.pipe(filter(({ forUserId }) => forUserId === accountId)))
    const lacksKey = !opened || opened.some((result) => result.lacksKey || result.quoteLacksKey)
    const again = () => void this.fetchKeys(left, nextKeyPause(pause, lacksKey))
    this.chat.own(next.pipe(take(1)).subscribe(again))
  }

  /** Returns the replies that must be updated, because a message that they quote has changed, gone or arrived. */
  repliesTo(localIds: ReadonlySet<number>, found: readonly PrivateMessage[]): ReadonlySet<number> {
    return this.quotes.repliesTo(localIds, found)
  }
}

const isOpen = (result: DecryptedMessageResult | undefined) =>
  result?.status === 'success' && result.quoteStatus === 'success'

const isPending = (result: DecryptedMessageResult | undefined) =>
  result?.status === 'pending' || result?.quoteStatus === 'pending'
