import { filter, merge, Subject, take, timer } from 'rxjs'
import type { DecryptedMessageResult } from '@/application/chat/encryption/decrypt_message_list_use_case'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import type { DecryptionStatus } from '@/domain/keys/envelope_opener'
import { MyKeyRotatedDomainEvent } from '@/domain/keys/my_key_rotated_domain_event'
import { within } from '@/platform/promises/within'
import type { MessageFilesCubit } from '@/presentation/shared/messages/message_files_cubit'
import { firstKeyPause, nextKeyPause } from '../missing_key_pause'
import { type PrivateMessageViewModel, toPrivateMessageViewModel } from '../models/private_message_view_model'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'
import { QuotedMessages } from './quoted_messages'

/** In milliseconds. So long a page of which nothing opens yet waits for keys. */
const patience = 1_000

/** Makes of stored messages what the chat shows: opened, with what they quote, and with their files. */
export class OpenedMessages {
  /** Own timed files that the user has uncovered. */
  private readonly revealed = new Set<number>()
  private readonly quotes: QuotedMessages
  /** By local ids, those that no key of this device opens: whether the service has been asked for another one by now. */
  private readonly keysAsked = new Map<number, boolean>()
  /** The local ids of those of which more is known now. */
  readonly openedLater = new Subject<ReadonlySet<number>>()

  constructor(
    private readonly chat: Pick<ChatContext, 'conversation' | 'own'>,
    private readonly files: Pick<MessageFilesCubit, 'show'>,
    private readonly services: Pick<ChatServices, 'messages' | 'decryption' | 'events'>,
  ) {
    this.quotes = new QuotedMessages(chat, services)
  }

  /** It is uncovered from the next time on that it is opened. */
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
      // Usually the peer's first key here, and there in a moment: no bubble grows under the eyes for that.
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

  /** Null when that was done before. What opens here does not wait for it: old keys can take the service long. */
  private askForKeys(messages: readonly PrivateMessage[]): Promise<void> | null {
    const wanted = messages.filter(({ id }) => id !== null && !this.keysAsked.has(id))
    const localIds = wanted.flatMap(({ id }) => id ?? [])
    if (localIds.length === 0) return null
    for (const localId of localIds) this.keysAsked.set(localId, false)
    return this.fetchKeys(wanted, firstKeyPause)
  }

  private async fetchKeys(messages: readonly PrivateMessage[], pause: number): Promise<void> {
    const opened = await this.services.decryption.call(messages).catch(() => [])
    const localIds = new Set(messages.flatMap(({ id }) => id ?? []))
    // Keys that have come are kept, so the messages open from now on; or it shows what is wrong.
    for (const localId of localIds) this.keysAsked.set(localId, true)
    this.openedLater.next(localIds)
    const left = messages.filter((_, index) => !isOpen(opened[index]))
    if (left.length === 0) return
    // The service may only have been out of reach, or the user may be bringing their own key here.
    const { accountId } = this.chat.conversation
    const ownKey = this.services.events.on(MyKeyRotatedDomainEvent)
    const next = merge(timer(pause), ownKey.pipe(filter(({ forUserId }) => forUserId === accountId)))
    const again = () => void this.fetchKeys(left, nextKeyPause(pause))
    this.chat.own(next.pipe(take(1)).subscribe(again))
  }

  /** The messages that look otherwise now that these have changed or gone, or have come. */
  repliesTo(localIds: ReadonlySet<number>, found: readonly PrivateMessage[]): ReadonlySet<number> {
    return this.quotes.repliesTo(localIds, found)
  }
}

const isOpen = (result: DecryptedMessageResult | undefined) =>
  result?.status === 'success' && result.quoteStatus === 'success'

const isPending = (result: DecryptedMessageResult | undefined) =>
  result?.status === 'pending' || result?.quoteStatus === 'pending'
