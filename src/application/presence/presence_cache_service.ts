import type { SecureTimeService } from '@/application/device/secure_time_service'
import type { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import { valueOr } from '@/core/errors/result'
import type { NetworkAvailability } from '@/domain/device/network_availability'
import { UserPresenceChangedEvent } from '@/domain/presence/user_presence_changed_event'
import type { UserState } from '@/domain/presence/user_state'
import type { GetUserStatesUseCase } from './get_user_states_use_case'
import { type KnownUser, looksSame, stateOf, unknownUser, withAnswer } from './known_user'

/** A user is asked for no more often than this. A block that was just told holds as long against other answers. */
const patience = 15_000
const usersPerRead = 15

/** What one account knows of other users: who is online, who has blocked whom. Kept in memory only. */
export class PresenceCacheService {
  private readonly users = new Map<string, { user: KnownUser; state: UserState | null }>()
  private readonly reading = new Map<string, Promise<void>>()
  private readonly lastReadAt = new Map<string, number>()
  /** Numbers everything that is asked or told. */
  private sequence = 0
  private isDisposed = false

  constructor(
    private readonly accountId: string,
    private readonly readStates: Pick<GetUserStatesUseCase, 'call'>,
    private readonly network: Pick<NetworkAvailability, 'isAvailable'>,
    private readonly events: DomainEventPublisher,
    private readonly time: Pick<SecureTimeService, 'now'>,
  ) {}

  get(userId: string): UserState | null {
    return this.users.get(userId)?.state ?? null
  }

  /** Asks the service for the users that are due; resolves when all of them have been read. */
  async refresh(userIds: readonly string[]): Promise<void> {
    if (this.isDisposed || !this.network.isAvailable) return
    const wanted = [...new Set(userIds.map((userId) => userId.trim()).filter(Boolean))]
    const due = wanted.filter((userId) => !this.reading.has(userId) && this.refreshDelay(userId) === 0)
    while (due.length > 0) this.read(due.splice(0, usersPerRead))
    await Promise.all(wanted.map((userId) => this.reading.get(userId)))
  }

  /** Milliseconds until the user may be read again. */
  refreshDelay(userId: string): number {
    return Math.max(0, (this.lastReadAt.get(userId) ?? 0) + patience - this.time.now())
  }

  recordPresence(userId: string, isOnline: boolean, lastSeen: number | null): void {
    const presence = { isOnline, lastSeen: isOnline ? null : lastSeen }
    this.change(userId, (user) => ({ ...user, presence, presenceOrder: ++this.sequence }))
  }

  recordBlock(by: 'hasBlockedMe' | 'iBlockedPeer', peerUserId: string, value: boolean): void {
    const block = { value, order: ++this.sequence, protectedUntil: this.time.now() + patience }
    this.change(peerUserId, (user) => ({ ...user, [by]: block }))
  }

  /**
   * Called before something is sent. Should the service refuse it because of a block, the returned function tells
   * whether the peer still blocks the account, and notes it.
   */
  beginBlockCheck(peerUserId: string): () => boolean {
    const order = ++this.sequence
    return () => {
      const known = this.users.get(peerUserId)?.user.hasBlockedMe
      if (known && (known.order > order || known.protectedUntil > this.time.now())) return known.value
      const block = { value: true, order, protectedUntil: 0 }
      this.change(peerUserId, (user) => ({ ...user, hasBlockedMe: block }))
      return true
    }
  }

  dispose(): void {
    this.isDisposed = true
  }

  private read(userIds: string[]): void {
    const reading = this.load(userIds, ++this.sequence).finally(() => {
      for (const userId of userIds) this.reading.delete(userId)
    })
    for (const userId of userIds) {
      this.reading.set(userId, reading)
      this.lastReadAt.set(userId, this.time.now())
    }
  }

  private async load(userIds: string[], order: number): Promise<void> {
    const states = valueOr(await this.readStates.call(this.accountId, userIds), [])
    for (const state of states) {
      this.change(state.userId, (user) => withAnswer(user, state, order, this.time.now()))
    }
  }

  private change(userId: string, change: (user: KnownUser) => KnownUser): void {
    if (this.isDisposed) return
    const before = this.users.get(userId)
    const user = change(before?.user ?? unknownUser)
    const state = stateOf(userId, user)
    const isSame = looksSame(before?.state ?? null, state)
    this.users.set(userId, { user, state })
    if (!isSame) this.events.publish(new UserPresenceChangedEvent(this.accountId, userId))
  }
}
