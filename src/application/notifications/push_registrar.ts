import { sessionIdOf } from '@/application/account/access_token'
import type { AuthStateManager } from '@/application/account/auth_state_manager'
import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import type { NetworkAvailability } from '@/domain/device/network_availability'
import type { PushPlatform } from '@/domain/notifications/push_platform'
import type { PushDevices, PushRegistry } from '@/domain/notifications/push_registration'
import type { UserPreferencesRepository } from '@/domain/settings/user_preferences_repository'
import type { NotificationPermission } from '@/platform/notifications/notification_permission'
import { within } from '@/platform/promises/within'

interface Parts {
  accounts: Pick<AuthStateManager, 'accounts' | 'captureSession' | 'getAccessTokenFor'>
  preferences: Pick<UserPreferencesRepository, 'notificationsEnabled'>
  permission: Pick<NotificationPermission, 'state'>
  network: Pick<NetworkAvailability, 'isAvailable'>
  platform: PushPlatform
  registry: PushRegistry
  devices: PushDevices
  guard: Guard
}

const mostRuns = 5
const longestAnswer = 20_000

/**
 * Keeps the push registrations in line with the accounts that are signed in, the switch in the settings and the
 * permission. Each run compares everything again, so an interrupted run does no harm.
 */
export class PushRegistrar {
  private isRunning = false
  private hasNews = false
  /** Runs since the last call of `wake`. */
  private runs = 0
  private retry: ReturnType<typeof setTimeout> | undefined

  constructor(private readonly parts: Parts) {}

  /** Starts a run. Called whenever something may have changed that decides about registrations. */
  wake(): void {
    clearTimeout(this.retry)
    this.runs = 0
    this.hasNews = true
    if (!this.isRunning) void this.run()
  }

  /** Called when the account signs out. Waits only until the revocation is noted, which is sent later if necessary. */
  async signOut(accountId: string): Promise<void> {
    const { registry, guard } = this.parts
    const staying = this.accountsToRegister().filter((id) => id !== accountId)
    await guard.runBoundary(() => registry.keepOnly(staying), 'PushRegistrar.signOut')
    this.wake()
  }

  private async run(): Promise<void> {
    this.isRunning = true
    let isDone = false
    while (this.hasNews) {
      this.hasNews = false
      this.runs++
      isDone = await this.bringInLine()
    }
    this.isRunning = false
    if (isDone || this.runs >= mostRuns) return
    this.retry = setTimeout(
      () => {
        this.hasNews = true
        void this.run()
      },
      1000 * 2 ** (this.runs - 1),
    )
  }

  /** Returns false if a retry is needed. Without a network it is not: the next run starts when the network returns. */
  private async bringInLine(): Promise<boolean> {
    const { registry, devices, platform, network, guard } = this.parts
    const steps = await guard.runAsync(
      async () => {
        const accountIds = this.accountsToRegister()
        await registry.keepOnly(accountIds)
        if (accountIds.length === 0) await within(longestAnswer, platform.unregister())
        if (!network.isAvailable) return true

        let isDone = true
        for (const revocation of await registry.pending()) {
          const revoked = await devices.revoke(revocation)
          if (revoked.ok) await registry.complete(revocation.version)
          else isDone = false
        }
        if (accountIds.length === 0) return isDone
        const pushIdentifier = await within(longestAnswer, platform.register())
        for (const accountId of accountIds) {
          if (!(await this.register(accountId, pushIdentifier))) isDone = false
        }
        return isDone
      },
      { context: 'PushRegistrar' },
    )
    return steps.ok && steps.value
  }

  /**
   * During each wait, the account can sign out, or the user can turn notifications off. Both call `wake`, so the next
   * run revokes a registration that is no longer wanted.
   */
  private async register(accountId: string, pushIdentifier: string): Promise<boolean> {
    const { accounts, registry, devices } = this.parts
    const isWanted = () => this.accountsToRegister().includes(accountId)
    const sessionId = sessionIdOf(await accounts.getAccessTokenFor(accountId))
    if (!isWanted()) return true
    const registration = await registry.registration(accountId, pushIdentifier, sessionId)
    if (!(await registry.needsRegistration(accountId, registration)) || !isWanted()) return true
    const registered = await AccountContext.run(accountId, () => devices.register(registration))
    if (registered.ok && isWanted()) await registry.confirmed(accountId, registration)
    return registered.ok
  }

  private accountsToRegister(): string[] {
    const { accounts, preferences, permission, platform } = this.parts
    const isWanted =
      preferences.notificationsEnabled && permission.state === 'allowed' && platform.isAvailable
    if (!isWanted) return []
    return accounts.accounts.map(({ userId }) => userId).filter((userId) => accounts.captureSession(userId))
  }
}
