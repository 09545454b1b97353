import type { SecureTimeService } from '@/application/device/secure_time_service'
import type { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import { valueOr } from '@/core/errors/result'
import { isTrue, mapOf, object, orNull, parseJson } from '@/core/json/json_reader'
import type { NetworkAvailability } from '@/domain/device/network_availability'
import { UserPresenceChangedEvent } from '@/domain/presence/user_presence_changed_event'
import type { UserState } from '@/domain/presence/user_state'
import { obstaclesSettingKey } from '@/domain/settings/user_setting_keys'
import type { UserSettingRepository } from '@/domain/settings/user_setting_repository'
import { equalValues } from '@/platform/state_holders/equal_values'
import type { GetUserStatesUseCase } from './get_user_states_use_case'
import {
  type KnownUser,
  looksSame,
  type Obstacles,
  obstaclesOf,
  stateOf,
  unknownUser,
  withAnswer,
  withObstacles,
} from './known_user'

/** In milliseconds, between two requests for a user. For this long, answers do not overwrite a newly reported block. */
const patience = 15_000
const usersPerRead = 15
const longestPause = 300_000

const readObstacles = mapOf(
  object<Obstacles>((field) => ({
    hasBlockedMe: field('hasBlockedMe', isTrue),
    iBlockedPeer: field('iBlockedPeer', isTrue),
    isDeleted: field('isDeleted', isTrue),
  })),
)

/** What one account knows of other users, such as who is online and who has blocked whom. */
export class PresenceCacheService {
  private readonly users = new Map<string, { user: KnownUser; state: UserState | null }>()
  private readonly reading = new Map<string, Promise<void>>()
  private readonly lastReadAt = new Map<string, number>()
  /** Numbers all requests and events, so that it is known which of two is newer. */
  private sequence = 0
  private isDisposed = false
  /** Without a connection nobody can say who is online. */
  private isConnected = true
  /** Users about whom the service has not answered yet. They are requested again, at growing intervals. */
  private readonly unanswered = new Set<string>()
  private pause = patience
  private asking: ReturnType<typeof setTimeout> | undefined
  /** The stored JSON of the `Obstacles`, to write them only when they have changed. */
  private stored = ''
  private readonly restored: Promise<void>

  constructor(
    private readonly accountId: string,
    private readonly readStates: Pick<GetUserStatesUseCase, 'call'>,
    private readonly network: Pick<NetworkAvailability, 'isAvailable'>,
    private readonly events: DomainEventPublisher,
    private readonly time: Pick<SecureTimeService, 'now'>,
    private readonly settings: Pick<UserSettingRepository, 'get' | 'upsert'>,
  ) {
    this.restored = this.restore()
  }

  get(userId: string): UserState | null {
    return this.users.get(userId)?.state ?? null
  }

  /** Requests the users that were not requested lately. Resolves when all requests for the given users have ended. */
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

  /** Called when the account's connection is established or lost. Without a connection, no user counts as online. */
  setConnected(isConnected: boolean): void {
    this.isConnected = isConnected
    if (!isConnected) for (const userId of this.users.keys()) this.change(userId, (user) => user)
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
   * Called before something is sent. If the service refuses it because of a block, call the returned function: it notes
   * the block, unless something newer is known, and returns whether the peer still blocks the account.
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
    clearTimeout(this.asking)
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
    for (const userId of userIds) this.unanswered.add(userId)
    for (const state of states) {
      this.unanswered.delete(state.userId)
      this.change(state.userId, (user) => withAnswer(user, state, order, this.time.now()))
    }
    if (states.length > 0) this.pause = patience
    this.askAgain()
  }

  private askAgain(): void {
    if (this.asking || this.isDisposed || this.unanswered.size === 0) return
    this.asking = setTimeout(async () => {
      await this.refresh([...this.unanswered])
      this.asking = undefined
      this.askAgain()
    }, this.pause)
    this.pause = Math.min(this.pause * 2, longestPause)
  }

  private async restore(): Promise<void> {
    const { accountId, settings } = this
    const kept = valueOr(await settings.get({ accountId, key: obstaclesSettingKey }), null)?.value ?? ''
    this.stored = kept
    for (const [userId, obstacles] of Object.entries(parseJson(kept, orNull(readObstacles)) ?? {})) {
      this.change(userId, (user) => withObstacles(user, obstacles))
    }
  }

  private async store(): Promise<void> {
    await this.restored
    const obstacles = [...this.users].flatMap(([userId, { user }]) => {
      const own = obstaclesOf(user)
      return own ? [[userId, own]] : []
    })
    const value = JSON.stringify(Object.fromEntries(obstacles))
    if (value === this.stored || this.isDisposed) return
    this.stored = value
    await this.settings.upsert({ accountId: this.accountId, key: obstaclesSettingKey, value })
  }

  private change(userId: string, change: (user: KnownUser) => KnownUser): void {
    if (this.isDisposed) return
    const before = this.users.get(userId)
    const changed = change(before?.user ?? unknownUser)
    const isUnsure = !this.isConnected && changed.presence?.isOnline
    const user = isUnsure ? { ...changed, presence: null } : changed
    const state = stateOf(userId, user)
    const isSame = looksSame(before?.state ?? null, state)
    this.users.set(userId, { user, state })
    if (!equalValues(obstaclesOf(before?.user ?? unknownUser), obstaclesOf(user))) void this.store()
    if (!isSame) this.events.publish(new UserPresenceChangedEvent(this.accountId, userId))
  }
}
