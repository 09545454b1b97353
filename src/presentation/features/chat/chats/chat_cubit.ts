import { filter, type Observable } from 'rxjs'
import type { InboxReconciliation } from '@/application/chat/catching_up/inbox_reconciliation'
import type { DeleteChatUseCase } from '@/application/chat/chats/delete_chat_use_case'
import type { GetDecryptedLastMessagePreviewUseCase } from '@/application/chat/chats/get_decrypted_last_message_preview_use_case'
import type { DomainEventStream } from '@/application/events/domain_event_stream'
import type { ChatPresenceService } from '@/application/presence/chat_presence_service'
import type { RefreshProfilesUseCase } from '@/application/profile/refresh_profiles_use_case'
import { type Failure, StorageFailure } from '@/core/errors/failure'
import { valueOr } from '@/core/errors/result'
import type { Chat, ListedChat } from '@/domain/chat/chats/chat'
import type { ChatCommandRepository } from '@/domain/chat/chats/chat_command_repository'
import { ChatMutationFailedEvent } from '@/domain/chat/chats/chat_mutation_events'
import type { ChatRepository } from '@/domain/chat/chats/chat_repository'
import { ConversationsSyncedFromServerEvent } from '@/domain/chat/chats/conversations_synced_event'
import { PrivateMessageSendRejectedEvent } from '@/domain/chat/messages/sending_events'
import type { NetworkAvailability } from '@/domain/device/network_availability'
import { MyKeyRotatedDomainEvent } from '@/domain/keys/my_key_rotated_domain_event'
import { chatListSyncedSettingKey } from '@/domain/settings/user_setting_keys'
import type { UserSettingRepository } from '@/domain/settings/user_setting_repository'
import { Cubit } from '@/platform/state_holders/cubit'
import { firstKeyPause, nextKeyPause } from '@/presentation/shared/messages/missing_key_pause'
import type { ChatEffect, ChatState } from './chat_state'
import { addPreviews, mergeChats } from './models/chat_view_model'

interface ChatServices {
  readonly chats: Pick<
    ChatRepository,
    'getChatsPageForUser' | 'changedRows' | 'getChatsInRows' | 'markAsRead'
  >
  readonly previews: Pick<GetDecryptedLastMessagePreviewUseCase, 'call'>
  readonly refreshProfiles: Pick<RefreshProfilesUseCase, 'call'>
  readonly deleteChat: Pick<DeleteChatUseCase, 'call'>
  readonly commands: Pick<ChatCommandRepository, 'watchUndecided'>
  readonly inbox: Pick<InboxReconciliation, 'refresh' | 'loadMore'>
  readonly settings: Pick<UserSettingRepository, 'get'>
  readonly network: NetworkAvailability
  readonly events: DomainEventStream
  readonly presence: Pick<ChatPresenceService, 'isChatOpen' | 'isOpen'>
}

const chatsPerPage = 30
/** Milliseconds that an empty list waits for the server's answer before it says that there is no connection. */
const patience = 15_000
const secondTryAfter = 1_000

/** The list of an account's conversations. Reads it page by page from the database, and then follows every change. */
export class ChatCubit extends Cubit<ChatState, ChatEffect> {
  private lastRead: ListedChat | undefined
  private isAllRead = false
  /** Null until that is known. */
  private serverHasMore: boolean | null = null
  /** Whether the server's list is known here. Only then does an empty list mean that there are no conversations. */
  private isServerListKnown = false
  /** Resolves when the list shows the changes committed so far. Those that could not be read follow later. */
  private following = Promise.resolve()

  constructor(
    private readonly accountId: string,
    private readonly services: ChatServices,
  ) {
    super({
      status: 'loading',
      chats: [],
      hasMore: true,
      busyPeerIds: new Set(),
      undecidedPeerIds: new Set(),
    })

    const { chats, commands, events, network } = services
    this.own(chats.changedRows.subscribe((rows) => this.follow(rows)))
    this.own(
      commands
        .watchUndecided(accountId)
        .subscribe((clearings) => this.patch({ undecidedPeerIds: new Set(clearings.keys()) })),
    )
    const listen = <T extends { forUserId: string }>(changes: Observable<T>, react: (event: T) => void) =>
      this.own(changes.pipe(filter(({ forUserId }) => forUserId === accountId)).subscribe(react))
    listen(events.on(ConversationsSyncedFromServerEvent), (event) => void this.takeServerNews(event))
    // An open chat shows the errors of its own messages, and a closed one returns refused texts when it is opened. If the
    // list reported these while another chat is open, they would seem to be about that chat. But if something in a closed
    // chat could not be deleted, only the list says so.
    const { presence } = services
    listen(events.on(ChatMutationFailedEvent), ({ action, peerUserId }) => {
      const isTold = action === 'edit' ? presence.isChatOpen : presence.isOpen(peerUserId)
      if (!isTold) this.announce({ messageKey: 'chat.error.change_failed' })
    })
    listen(events.on(PrivateMessageSendRejectedEvent), ({ messageKey }) => {
      if (!presence.isChatOpen) this.announce({ messageKey })
    })
    // Last messages that could not be decrypted may open with the user's new key.
    listen(events.on(MyKeyRotatedDomainEvent), () => {
      void this.openPreviews(
        this.state.chats.filter(({ preview }) => preview && preview.status !== 'success'),
      )
    })
    this.own(network.onConnectivityChanged.subscribe(() => this.awaitServer()))
    void this.open()
  }

  private async open(): Promise<void> {
    const { accountId, services } = this
    const synced = services.settings.get({ accountId, key: chatListSyncedSettingKey })
    await this.readNext()
    const isWhole = valueOr(await synced, null)?.value === 'true'
    this.isServerListKnown ||= isWhole
    // The event that tells of further chats on the server may have come before this cubit existed.
    this.serverHasMore ??= !isWhole
    this.show([])
    this.awaitServer()
  }

  /** Asks the server for its current list, and reads the beginning of the stored one again. */
  readonly refresh = (): Promise<void> =>
    this.once('refresh', async () => {
      const { accountId, services } = this
      services.inbox.refresh(accountId)
      if (this.state.status !== 'success') this.patch({ status: 'loading' })
      this.awaitServer()
      const first = await this.read()
      if (first) this.show(first.current)
    })

  /** Loads more chats when the list comes near its end. Calls during a load are ignored. */
  readonly loadMore = (): Promise<void> =>
    this.once('more', async () => {
      const { length } = this.state.chats
      // Reads on until new chats appear, because a list that has not grown may not ask for more again.
      while (!this.isAllRead && this.state.chats.length === length) if (!(await this.readNext())) return
      if (this.isAllRead && this.serverHasMore) this.services.inbox.loadMore(this.accountId)
    })

  /** Reads and shows the next page. Returns false if the database could not be read. */
  private async readNext(): Promise<boolean> {
    const next = await this.read(this.lastRead)
    if (!next) return false
    this.isAllRead = next.page.length < chatsPerPage
    this.lastRead = next.page.at(-1) ?? this.lastRead
    this.show(next.current)
    return true
  }

  /**
   * Reads a page from the database; returns null if that fails. `current` leaves out the chats that have changed during
   * the read, because `follow` reads them again.
   */
  private async read(after?: ListedChat) {
    const { chats } = this.services
    const changed = new Set<number>()
    const watching = chats.changedRows.subscribe((rows) => {
      for (const row of rows) changed.add(row)
    })
    try {
      const page = await chats.getChatsPageForUser(this.accountId, after)
      return { page, current: page.filter(({ row }) => !changed.has(row)) }
    } catch {
      // The repository has reported why.
      this.fail(new StorageFailure(), after ? this.loadMore : this.refresh)
      return null
    } finally {
      watching.unsubscribe()
    }
  }

  private fail({ messageKey }: Failure, retry?: () => void): void {
    if (this.state.chats.length === 0) this.patch({ status: 'failed' })
    else this.announce({ messageKey, retry })
  }

  /** Reads the chats that a commit has changed. Reads run one after the other, so that the latest one wins. */
  private follow(rows: ReadonlySet<number>): void {
    this.following = this.following
      .then(() => this.showAgain(rows))
      .catch(() => {
        // The error has already been reported. Without a retry, the list would miss the change.
        const again = setTimeout(() => this.follow(rows), secondTryAfter)
        this.own(() => clearTimeout(again))
      })
  }

  /** Adds or updates these chats in the list, and removes those that no longer exist. */
  private async showAgain(rows: ReadonlySet<number>): Promise<void> {
    const found = await this.services.chats.getChatsInRows(this.accountId, rows)
    const there = new Set(found.map(({ peerId }) => peerId))
    this.show(
      found,
      this.state.chats.filter(({ row, peerId }) => !rows.has(row) || there.has(peerId)),
    )
  }

  private async takeServerNews({ news }: ConversationsSyncedFromServerEvent): Promise<void> {
    this.serverHasMore = news.serverHasMore
    this.isServerListKnown ||= !news.hasMore
    await this.following
    this.show([])
    this.awaitServer()
  }

  private show(news: readonly ListedChat[], shown = this.state.chats): void {
    const before = new Map(this.state.chats.map((chat) => [chat.peerId, chat.lastMessage]))
    const chats = mergeChats(shown, news)
    this.patch({
      status: chats.length > 0 ? 'success' : this.state.status,
      chats,
      hasMore: !this.isAllRead || this.serverHasMore === true,
    })
    const strangers = chats.map(({ peerId }) => peerId).filter((peerId) => !before.has(peerId))
    if (strangers.length > 0) void this.fetchProfiles(strangers)
    const sealed = chats.filter(({ peerId, lastMessage }) => before.get(peerId) !== lastMessage)
    if (sealed.length > 0) void this.openPreviews(sealed)
  }

  /** Fetches the profiles that are not stored yet, so that the names are there when the list becomes visible. */
  private async fetchProfiles(userIds: readonly string[]): Promise<void> {
    await this.services.refreshProfiles.call(this.accountId, {
      userIds,
      maxAge: Number.POSITIVE_INFINITY,
      includeSecurityNames: false,
      isActive: () => !this.isClosed,
    })
  }

  /** Decrypts last messages: first all whose keys are on this device, then each of the others by itself. */
  private async openPreviews(chats: readonly Chat[]): Promise<void> {
    const { previews } = this.services
    const opened = await previews.call(chats, { localOnly: true })
    this.patch({ chats: addPreviews(this.state.chats, chats, opened) })
    for (const [index, chat] of chats.entries()) {
      if (opened[index] && opened[index].status !== 'success') void this.openSealedPreview(chat)
    }
  }

  private async openSealedPreview(chat: Chat, pause = firstKeyPause): Promise<void> {
    const opened = await this.services.previews.call([chat])
    this.patch({ chats: addPreviews(this.state.chats, [chat], opened) })
    if (opened[0]?.status === 'success') return
    setTimeout(() => {
      const isLast = this.state.chats.some(
        ({ peerId, lastMessage }) => peerId === chat.peerId && lastMessage === chat.lastMessage,
      )
      if (isLast && !this.isClosed)
        void this.openSealedPreview(chat, nextKeyPause(pause, opened[0]?.lacksKey))
    }, pause)
  }

  /** Decides what an empty list shows while the server is asked, and what it shows if the server does not answer. */
  private awaitServer(): void {
    if (this.state.status === 'failed') return
    const wanted = this.begin('awaitServer')
    const settle = (isWaiting: boolean) => {
      const isKnown = this.isServerListKnown || this.state.chats.length > 0
      this.patch({ status: isKnown ? 'success' : isWaiting ? 'loading' : 'offline' })
    }
    settle(this.services.network.isAvailable)
    if (this.state.status !== 'loading') return
    const waiting = setTimeout(() => wanted() && settle(false), patience)
    this.own(() => clearTimeout(waiting))
  }

  async markAsRead(peerId: string): Promise<void> {
    try {
      await this.services.chats.markAsRead({ accountId: this.accountId, peerId })
    } catch {
      this.fail(new StorageFailure())
    }
  }

  async delete(
    peerId: string,
    options: {
      /** Whether the chat is deleted for the peer, too. */
      readonly forEveryone: boolean
      /** If false, only the messages are deleted, and the conversation stays on the list. */
      readonly removeConversation: boolean
    },
  ): Promise<void> {
    this.setBusy(peerId, true)
    const deleted = await this.services.deleteChat.call(this.accountId, { peerId, ...options })
    this.setBusy(peerId, false)
    if (!deleted.ok) this.fail(deleted.failure)
  }

  private setBusy(peerId: string, isBusy: boolean): void {
    const busyPeerIds = new Set(this.state.busyPeerIds)
    if (isBusy) busyPeerIds.add(peerId)
    else busyPeerIds.delete(peerId)
    this.patch({ busyPeerIds })
  }
}
