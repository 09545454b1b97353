import { concatMap } from 'rxjs'
import type { ChatClearanceService } from '@/application/chat/clearing/chat_clearance_service'
import type {
  DecryptedMessageResult,
  DecryptMessageListUseCase,
} from '@/application/chat/encryption/decrypt_message_list_use_case'
import type { SendPrivateMessageSeenUseCase } from '@/application/chat/messages/send_private_message_seen_use_case'
import type { SecureTimeService } from '@/application/device/secure_time_service'
import { valueOr } from '@/core/errors/result'
import {
  changePrivateMessage,
  conversationOf,
  type PrivateMessage,
} from '@/domain/chat/messages/private_message'
import type { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import { type MediaMessageType, mediaMessageTypes } from '@/domain/media/media_message'
import { Cubit } from '@/platform/state_holders/cubit'
import type { MessageFilesCubit } from '@/presentation/shared/messages/message_files_cubit'
import { firstKeyPause, nextKeyPause } from '@/presentation/shared/messages/missing_key_pause'

const pageSize = 24
/** In milliseconds. Longer times take several timers, because browsers limit a timer to less than 25 days. */
const longestWait = 86_400_000

export interface ProfileMediaList {
  readonly status: 'initial' | 'loading' | 'loaded' | 'failed'
  /** Decrypted as far as possible, the newest first. */
  readonly messages: readonly DecryptedMessageResult[]
  readonly hasReachedEnd: boolean
}

export interface ProfileMediaState {
  readonly tabs: Readonly<Record<MediaMessageType, ProfileMediaList>>
  /** The account's own timed messages that the user has revealed on this page, by their local ids. */
  readonly revealed: ReadonlySet<number>
}

interface ProfileMediaServices {
  readonly messages: Pick<PrivateMessageRepository, 'changedIds' | 'getMediaMessages' | 'getVisible'>
  readonly clearance: Pick<ChatClearanceService, 'getLastClearedAtMillis'>
  readonly decryption: Pick<DecryptMessageListUseCase, 'call'>
  readonly sendSeen: Pick<SendPrivateMessageSeenUseCase, 'call'>
  readonly time: SecureTimeService
}

const initialTab: ProfileMediaList = { status: 'initial', messages: [], hasReachedEnd: false }

/** The media messages between the account and a user or, on the account's own profile, of all conversations. */
export class ProfileMediaCubit extends Cubit<ProfileMediaState> {
  /** Fires when the next timed message expires, at the latest after `longestWait`. */
  private timer: ReturnType<typeof setTimeout> | undefined
  private isAskingLater = false

  constructor(
    private readonly accountId: string,
    private readonly userId: string,
    /** Knows which of the messages' files are on this device, and transfers them. */
    readonly files: MessageFilesCubit,
    private readonly services: ProfileMediaServices,
  ) {
    super({ tabs: { image: initialTab, video: initialTab, voice: initialTab }, revealed: new Set() })
    this.own(() => files.close())
    this.own(this.stream.subscribe(() => this.awaitExpiry()))
    this.own(services.messages.changedIds.pipe(concatMap((ids) => this.follow(ids))).subscribe())
    this.own(() => clearTimeout(this.timer))
  }

  /** Loads the next page of a tab, for example because the user scrolls near the end. */
  readonly load = async (type: MediaMessageType): Promise<void> => {
    const { status, messages, hasReachedEnd } = this.state.tabs[type]
    if (status === 'loading' || hasReachedEnd) return
    this.patchTab(type, { status: 'loading' })
    try {
      const page = await this.read(type, messages.at(-1)?.message)
      const openedHere = await this.services.decryption.call(page, { localOnly: true })
      const opened = openedHere.filter(({ message }) => this.isLive(message))
      await this.files.show(opened)
      const known = new Set(opened.map(({ message }) => message.id))
      const others = this.state.tabs[type].messages.filter(({ message }) => !known.has(message.id))
      this.patchTab(type, {
        status: 'loaded',
        messages: [...others, ...opened],
        hasReachedEnd: page.length < pageSize,
      })
      await this.openSealed(page.filter((_, index) => openedHere[index]?.status !== 'success'))
    } catch {
      // The repository has reported the error.
      this.patchTab(type, { status: 'failed' })
    }
  }

  /** Decrypts messages whose keys may have to be fetched. That can take long, so the others are shown before. */
  private async openSealed(sealed: readonly PrivateMessage[], pause = firstKeyPause): Promise<void> {
    if (sealed.length === 0) return
    const opened = new Map<number | null, DecryptedMessageResult>()
    for (const result of await this.services.decryption.call(sealed)) opened.set(result.message.id, result)
    const shown = Object.values(this.state.tabs).flatMap(({ messages }) =>
      messages.flatMap(({ message }) => opened.get(message.id) ?? []),
    )
    await this.files.show(shown)
    this.changeMessages((messages) => messages.map((one) => opened.get(one.message.id) ?? one))
    this.openLater(pause)
  }

  /** Asks again for all keys that the service could not give. */
  private openLater(pause = firstKeyPause): void {
    const findSealed = () =>
      Object.values(this.state.tabs).flatMap(({ messages }) =>
        messages.flatMap(({ message, lacksKey }) => (lacksKey ? message : [])),
      )
    if (this.isAskingLater || findSealed().length === 0) return
    this.isAskingLater = true
    const timer = setTimeout(() => {
      this.isAskingLater = false
      void this.openSealed(findSealed(), nextKeyPause(pause))
    }, pause)
    this.own(() => clearTimeout(timer))
  }

  /** Reveals a timed message. One from the peer is reported as seen, which starts its countdown. */
  readonly reveal = async ({
    id,
    senderId,
    messageId,
    ttlSeconds,
    seenAt,
  }: PrivateMessage): Promise<void> => {
    if (id === null) return
    if (senderId === this.accountId) return this.patch({ revealed: new Set([...this.state.revealed, id]) })
    if (!ttlSeconds || seenAt !== null || messageId === null) return
    const seen = await this.services.sendSeen.call(this.accountId, { senderId, messageId })
    if (!seen.ok) return
    const now = this.services.time.now()
    this.changeMessages((messages) =>
      messages.map((opened) =>
        opened.message.id === id
          ? { ...opened, message: changePrivateMessage(opened.message, { seenAt: now }) }
          : opened,
      ),
    )
  }

  /** Whether a message is shown openly. A timed one is covered until the user reveals it. */
  readonly canBeSeen = ({ id, senderId, ttlSeconds, seenAt }: PrivateMessage): boolean => {
    if (!ttlSeconds) return true
    return senderId === this.accountId ? id !== null && this.state.revealed.has(id) : seenAt !== null
  }

  private awaitExpiry(): void {
    clearTimeout(this.timer)
    const ends = Object.values(this.state.tabs)
      .flatMap((tab) => tab.messages)
      .flatMap(({ message: { expiresAt } }) => expiresAt ?? [])
    if (ends.length === 0) return
    const left = Math.min(...ends) - this.services.time.now()
    this.timer = setTimeout(() => this.removeExpired(), Math.min(Math.max(0, left), longestWait))
  }

  private removeExpired(): void {
    this.keepOnly((message) => this.isLive(message))
    this.awaitExpiry()
  }

  /** Updates the tabs when messages arrive or are deleted. */
  private async follow(changedIds: ReadonlySet<number>): Promise<void> {
    const hasChanged = ({ id }: PrivateMessage) => id !== null && changedIds.has(id)
    const shown = Object.values(this.state.tabs).flatMap((tab) => tab.messages.map(({ message }) => message))
    const changed = shown.filter(hasChanged)
    try {
      const visible = await this.findVisible(changed)
      this.keepOnly((message) => !changed.includes(message) || visible.has(message.id))
      if (changed.length === changedIds.size) return
      for (const type of mediaMessageTypes) {
        if (this.state.tabs[type].status !== 'loaded') continue
        const newest = await this.read(type, undefined)
        await this.add(type, newest.filter(hasChanged))
      }
    } catch {
      // The repository has reported the error.
    }
  }

  private async findVisible(messages: readonly PrivateMessage[]): Promise<Set<number | null>> {
    const { accountId, services } = this
    const peerIds = new Set(messages.map((message) => conversationOf(message).peerId))
    const ids = messages.flatMap(({ id }) => id ?? [])
    const visible = await Promise.all(
      [...peerIds].map((peerId) => services.messages.getVisible({ accountId, peerId }, ids)),
    )
    return new Set(visible.flat().map(({ id }) => id))
  }

  private async add(type: MediaMessageType, stored: readonly PrivateMessage[]): Promise<void> {
    const known = new Set(this.state.tabs[type].messages.map(({ message }) => message.id))
    const news = stored.filter(({ id }) => !known.has(id))
    if (news.length === 0) return
    const opened = await this.services.decryption.call(news)
    await this.files.show(opened)
    const messages = [...opened, ...this.state.tabs[type].messages]
    this.patchTab(type, { messages: messages.sort((a, b) => b.message.sentAt - a.message.sentAt) })
    this.openLater()
  }

  private keepOnly(isKept: (message: PrivateMessage) => boolean): void {
    this.changeMessages((messages) =>
      messages.filter(({ message }) => {
        if (isKept(message)) return true
        if (message.id !== null) this.files.hide(message.id)
        return false
      }),
    )
  }

  private isLive({ expiresAt }: PrivateMessage): boolean {
    return expiresAt === null || expiresAt > this.services.time.now()
  }

  private async read(type: MediaMessageType, last: PrivateMessage | undefined): Promise<PrivateMessage[]> {
    const { accountId, userId } = this
    const peerId = userId === accountId ? null : userId
    const cleared = peerId
      ? await this.services.clearance.getLastClearedAtMillis({ accountId, peerId })
      : null
    return this.services.messages.getMediaMessages({
      accountId,
      peerId,
      type,
      before: last?.id ? { id: last.id, sentAt: last.sentAt } : null,
      clearedAfterMillis: cleared && valueOr(cleared, null),
    })
  }

  private changeMessages(change: (messages: ProfileMediaList['messages']) => DecryptedMessageResult[]): void {
    const { image, video, voice } = this.state.tabs
    const changed = (tab: ProfileMediaList) => ({ ...tab, messages: change(tab.messages) })
    this.patch({ tabs: { image: changed(image), video: changed(video), voice: changed(voice) } })
  }

  private patchTab(type: MediaMessageType, changes: Partial<ProfileMediaList>): void {
    const { tabs } = this.state
    this.patch({ tabs: { ...tabs, [type]: { ...tabs[type], ...changes } } })
  }
}
