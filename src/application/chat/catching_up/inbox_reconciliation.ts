import type { Subscription } from 'rxjs'
import { AccountWorkers, type SocketAccount } from '@/application/socket/account_workers'
import { GatedWork } from '@/application/socket/gated_work'
import type { SyncServices } from '@/application/socket/sync_services'
import { AccountContext } from '@/core/context/account_context'
import type { JsonReader, JsonRecord } from '@/core/json/json_reader'
import { orNull } from '@/core/json/json_reader'
import type { Chat } from '@/domain/chat/chats/chat'
import type { RecoveredChat } from '@/domain/chat/chats/chat_repository'
import { ConversationsSyncedFromServerEvent } from '@/domain/chat/chats/conversations_synced_event'
import type { ConversationSyncRepository } from '@/domain/chat/history/conversation_sync_repository'
import { chatListSyncedSettingKey } from '@/domain/settings/user_setting_keys'
import type { UserSettingRepository } from '@/domain/settings/user_setting_repository'
import { whileCurrent } from '@/platform/promises/while_current'
import { noticingNoRoom } from '../messages/noticing_no_room'
import { type InboxWindow, readInboxPreviews, readInboxWindow } from './inbox_answers'
import { inboxChat, showsRemovedMessage } from './inbox_chat'
import type { InboxReconciliationStore } from './inbox_reconciliation_store'
import type { SyncConversationHydrate } from './models/sync_conversation'
import { PreviewSearch, readSearchPlaces, type SearchPlaces } from './preview_search'

interface InboxServices extends Omit<SyncServices, 'turns'> {
  readonly store: InboxReconciliationStore
  readonly conversations: Pick<ConversationSyncRepository, 'databaseNamespace'>
  readonly settings: Pick<UserSettingRepository, 'upsert'>
  /** Fetches the messages that wait for this device in these conversations. */
  readonly recover: (accountId: string, peerIds: readonly string[]) => void
  /** Fetches the edits and deletions of messages in these conversations. */
  readonly replay: (accountId: string, peerIds: readonly string[]) => void
}

/**
 * Brings the list of conversations in line with the server's: its beginning on each connection, the rest on demand, or
 * if messages wait there.
 */
export class InboxReconciliation extends AccountWorkers<AccountInbox> {
  constructor(services: InboxServices) {
    super(services.accounts, (account) => new AccountInbox(account, services))
  }

  /** Loads the next conversations of the list. */
  loadMore(accountId: string): void {
    this.of(accountId)?.loadMore()
  }

  /** Loads the list again from its beginning. */
  refresh(accountId: string): void {
    this.of(accountId)?.refresh()
  }
}

const previewsAtOnce = 30

/** The work on one window. Only the run that has begun last may write. */
interface Run {
  readonly id: string
  readonly namespace: string
  readonly isCurrent: () => boolean
  readonly search: PreviewSearch
}

class AccountInbox {
  private readonly work: GatedWork
  private readonly searching: GatedWork
  private readonly connections: Subscription
  /** The window that was fetched last on this connection; null before the first one. */
  private last: InboxWindow | null = null
  private run: Run | null = null
  /** Conversations whose last message the service has not found yet, by the peer's id. */
  private readonly unfinished = new Map<string, SyncConversationHydrate>()
  /** True from `loadMore` until new conversations or the end of the list have come, which can take several windows. */
  private isMoreWanted = false
  /** Replaced whenever the comparison begins anew, which makes all earlier requests obsolete. */
  private attempt = {}

  constructor(
    private readonly account: SocketAccount,
    private readonly services: InboxServices,
  ) {
    this.work = new GatedWork(services, account, 'InboxReconciliation', () =>
      noticingNoRoom(services.events, () => this.reconcile()),
    )
    this.searching = new GatedWork(services, account, 'InboxReconciliation.search', () => this.finish())
    const states = AccountContext.run(account.id, () => services.gate.stateStream)
    this.connections = states.subscribe((state) => {
      if (state !== 'open') this.beginAnew()
    })
  }

  loadMore(): void {
    this.isMoreWanted = true
    this.work.run()
  }

  refresh(): void {
    this.beginAnew()
    this.work.run()
  }

  close(): void {
    this.connections.unsubscribe()
    this.work.close()
    this.searching.close()
  }

  private beginAnew(): void {
    this.last = null
    this.run = null
    this.unfinished.clear()
    this.attempt = {}
  }

  private async reconcile(): Promise<void> {
    while (!this.last || this.isMoreWanted || waitsFurtherDown(this.last)) {
      const { attempt, last } = this
      if (last?.hasMore === false) {
        this.isMoreWanted = false
        this.tellEnd()
        continue
      }
      const isCurrent = () => attempt === this.attempt && this.work.isOpen
      const next = await this.fetch(last, isCurrent)
      if (isCurrent()) this.last = next
    }
  }

  private tellEnd(): void {
    const news = { hasMore: false, serverHasMore: false }
    this.services.events.publish(new ConversationsSyncedFromServerEvent(this.account.id, news))
  }

  /** Fetches the window after the last one, and stores the previews of its conversations. */
  private async fetch(last: InboxWindow | null, isCurrent: () => boolean): Promise<InboxWindow> {
    const { conversations, events, recover, store, settings } = this.services
    const accountId = this.account.id
    const still = whileCurrent(isCurrent)
    const namespace = await still(conversations.databaseNamespace(accountId))
    const saved = await still(store.state(accountId))
    const places = saved.namespace === namespace ? orNull(readSearchPlaces)(saved.incompletePreviews) : null
    const run = { id: crypto.randomUUID(), namespace, isCurrent, search: this.searchFrom(places ?? {}) }
    await still(store.begin(accountId, { ...saved, namespace, run: run.id }, isCurrent))
    this.run = run

    let versions = await still(store.projectionVersions(accountId))
    const window = await still(this.askForWindow(last))
    let queue = [...window.peerIds]
    let atOnce = previewsAtOnce
    for (let { previews } = window; queue.length > 0; previews = null) {
      let batch = queue
      if (!previews) {
        batch = queue.slice(0, atOnce)
        versions = await still(store.projectionVersions(accountId, batch))
        previews = await still(this.ask('previews', readInboxPreviews(batch), { peers: batch }))
      }
      const { conversations: told } = previews
      const left = batch.filter((peerId) => !told.some(({ withId }) => withId === peerId))
      queue = [...left, ...queue.slice(batch.length)]
      // The service may fail to summarise a conversation each time. Requested one by one, the others still come.
      const isStuck = told.length === 0
      if (isStuck && batch.length === 1) recover(accountId, queue.splice(0, 1))
      atOnce = isStuck ? 1 : previewsAtOnce
      await this.store(run, told, versions)
      for (const one of told) if (one.previewIncomplete) this.unfinished.set(one.withId, one)
      const news = { hasMore: queue.length > 0, serverHasMore: window.hasMore }
      events.publish(new ConversationsSyncedFromServerEvent(accountId, news))
    }
    if (this.unfinished.size > 0) this.searching.run()
    if (window.peerIds.length === 0) this.tellEnd()
    if (!window.hasMore) await settings.upsert({ accountId, key: chatListSyncedSettingKey, value: 'true' })
    return window
  }

  /** Continues the search for last messages that the service has not found yet, while other work goes on. */
  private async finish(): Promise<void> {
    for (const [peerId, conversation] of [...this.unfinished]) {
      const { run } = this
      if (!run) return
      const versions = await this.services.store.projectionVersions(this.account.id, [peerId])
      await this.store(run, [await run.search.complete(conversation)], versions)
      this.unfinished.delete(peerId)
    }
  }

  /** Stores the conversations and fetches their waiting messages at once, without waiting for the rest of the list. */
  private async store(
    { id, namespace, isCurrent, search }: Run,
    conversations: readonly SyncConversationHydrate[],
    versions: ReadonlyMap<string, number>,
  ): Promise<void> {
    const { store, recover, replay } = this.services
    const accountId = this.account.id
    const chats = conversations.flatMap((one) => this.toChat(one, versions.get(one.withId) ?? 0))
    const checkpoint = { namespace, run: id, incompletePreviews: search.places }
    const stored = await store.storeWindow({ accountId, chats, checkpoint }, isCurrent)
    if (stored.some(({ peerId }) => !versions.has(peerId))) this.isMoreWanted = false
    const peersOf = (some: readonly Chat[]) => some.map(({ peerId }) => peerId)
    const told = new Map(chats.map(({ chat }) => [chat.peerId, chat]))
    // Earlier messages can still wait on the server although the newest one is stored here.
    recover(accountId, peersOf(stored.filter(({ peerId }) => told.get(peerId)?.hasPendingDelivery)))
    replay(accountId, peersOf(stored.filter((chat) => showsRemovedMessage(chat, told.get(chat.peerId)))))
  }

  private askForWindow(last: InboxWindow | null): Promise<InboxWindow> {
    const cursor = last?.nextCursor ?? null
    return last === null || last.isByActivity
      ? this.ask('window', readInboxWindow(cursor), { cursor, includePreviews: true })
      : this.ask('identity', readInboxWindow(cursor), { cursor })
  }

  private searchFrom(places: SearchPlaces): PreviewSearch {
    return new PreviewSearch(places, (peerId, cursor, snapshot) =>
      this.ask('previews', readInboxPreviews([peerId]), {
        peers: [peerId],
        previewContinuation: { cursor, snapshot },
      }),
    )
  }

  /** Returns an empty list for an invalid conversation, so that the others are still shown. */
  private toChat(conversation: SyncConversationHydrate, version: number): RecoveredChat[] {
    try {
      return [inboxChat(this.account.id, conversation, version)]
    } catch (error) {
      this.services.guard.capture(error, 'InboxReconciliation.toChat')
      return []
    }
  }

  private async ask<T>(
    operation: 'window' | 'identity' | 'previews',
    read: JsonReader<T>,
    details: JsonRecord,
  ): Promise<T> {
    const answer = await this.services.questions.ask({
      event: 'inbox.reconcile.request',
      payload: { requestId: crypto.randomUUID(), operation, ...details },
      repeated: ['requestId', 'operation'],
      patience: operation === 'identity' ? 8_000 : 40_000,
    })
    return read(answer)
  }
}

/** Whether messages wait further down the list: those windows are fetched even if the user does not scroll there. */
const waitsFurtherDown = ({ hasMore, hasMorePendingDelivery }: InboxWindow) =>
  hasMore && hasMorePendingDelivery
