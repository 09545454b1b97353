/*
 * Counts which users are being watched and keeps the subscriptions on the account's socket session
 * in step with that. Nothing is sent before `attach`, but watches begun earlier are counted and
 * caught up on. Each state change of the connection starts from an empty set of subscribed users,
 * and a loop then works off the difference. Incoming presence is checked for account, shape and
 * watched user before it reaches the cache.
 */
import type { Subscription } from 'rxjs'
import type { IncomingEvent } from '@/application/socket/incoming_event'
import type { UserSocketSession } from '@/application/socket/user_socket_session'
import type { Guard } from '@/core/errors/guard'
import { boolean, integer, object, orNull, text } from '@/core/json/json_reader'
import { whileCurrent } from '@/platform/promises/while_current'
import type { PresenceCacheService } from './presence_cache_service'

const mostUsers = 100
const usersPerPacket = 15
const secondTryAfter = 15_000

const readRow = orNull(
  object((field) => ({
    userId: field('userId', text),
    isOnline: field('isOnline', boolean),
    lastSeen: field('lastSeen', integer, null),
  })),
)

/** Subscribes to the presence of the users that the screens of an account show. */
export class PresenceWatches {
  /**
   * Open watches per user. The keys keep the order in which users were added, and this order
   * decides who is among the first hundred.
   */
  private readonly counts = new Map<string, number>()
  private session: UserSocketSession | null = null
  private subscription: Subscription | null = null
  /** The users to which this connection has subscribed; null without one. Each new connection subscribes again. */
  private followed: { readonly userIds: Set<string>; isUpdating: boolean } | null = null

  constructor(
    private readonly accountId: string,
    private readonly cache: Pick<PresenceCacheService, 'recordPresence' | 'setConnected'>,
    private readonly guard: Guard,
  ) {}

  attach(session: UserSocketSession): void {
    this.detach()
    this.session = session
    this.subscription = session.connectionStateStream.subscribe(() => this.startAnew())
    this.subscription.add(session.incomingEvents.subscribe((event) => this.receive(event)))
    this.startAnew()
  }

  /**
   * Leaves the counts alone, so the next `attach` subscribes to whatever is still watched.
   */
  detach(): void {
    this.subscription?.unsubscribe()
    this.session = null
    this.followed = null
  }

  /** Returns a function that ends the watch. */
  watch(userId: string): () => void {
    this.count(userId, 1)
    let isWatching = true
    return () => {
      // A second call must not take away another screen's watch: with two watches, it would bring
      // the count from 1 to 0.
      if (isWatching) this.count(userId, -1)
      isWatching = false
    }
  }

  private count(userId: string, change: 1 | -1): void {
    const count = (this.counts.get(userId) ?? 0) + change
    if (count > 0) this.counts.set(userId, count)
    else this.counts.delete(userId)
    void this.update()
  }

  private startAnew(): void {
    const isConnected = this.session?.state === 'connected'
    this.cache.setConnected(isConnected)
    // A new object each time, because a running update compares it by identity to notice that it
    // is outdated.
    this.followed = isConnected ? { userIds: new Set(), isUpdating: false } : null
    void this.update()
  }

  /** Subscribes to missing users and unsubscribes from others, packet by packet, until nothing is left to change. */
  private async update(): Promise<void> {
    const { followed, session } = this
    // One loop at a time is enough, since it reads the counts afresh in each round.
    if (!followed || !session || followed.isUpdating) return
    followed.isUpdating = true
    const still = whileCurrent(() => followed === this.followed)
    const send = (event: string, userIds: string[]) =>
      still(session.send({ topic: `user:${this.accountId}`, event, payload: { userIds } }))
    const update = async () => {
      // Waits for a moment, because a page that replaces another one often shows the same users.
      await still(null)
      for (;;) {
        const wanted = [...this.counts.keys()].slice(0, mostUsers)
        const unwanted = [...followed.userIds]
          .filter((userId) => !wanted.includes(userId))
          .slice(0, usersPerPacket)
        const missing = wanted.filter((userId) => !followed.userIds.has(userId)).slice(0, usersPerPacket)
        // Unsubscribing goes first, so the set does not grow beyond 100: when `u100` takes the
        // place of `u0`, the size goes from 100 to 99 and back.
        if (unwanted.length > 0) {
          await send('presence.unsubscribe', unwanted)
          for (const userId of unwanted) followed.userIds.delete(userId)
        } else if (missing.length > 0) {
          await send('presence.subscribe', missing)
          // Noted after sending, so a packet whose sending throws is tried again.
          for (const userId of missing) followed.userIds.add(userId)
        } else return
      }
    }
    const updated = await this.guard.runAsync(update, { context: 'PresenceSubscriptions.update' })
    followed.isUpdating = false
    // A newer connection starts its own update, so a failure is retried only while this one is
    // current.
    if (!updated.ok && followed === this.followed) setTimeout(() => this.update(), secondTryAfter)
  }

  private receive({ event, payload }: IncomingEvent): void {
    if (payload.forUserId !== this.accountId) return
    if (event === 'presence.changed') this.record(payload)
    if (
      event === 'presence.snapshot' &&
      Array.isArray(payload.states) &&
      payload.states.length <= usersPerPacket
    ) {
      for (const row of payload.states) this.record(row)
    }
  }

  private record(row: unknown): void {
    const news = readRow(row)
    // Also drops late news of a user whose last watch has ended.
    if (news && this.counts.has(news.userId)) {
      this.cache.recordPresence(news.userId, news.isOnline, news.lastSeen)
    }
  }
}
