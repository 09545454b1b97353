import { Subject } from 'rxjs'
import { type Result, valueOr } from '@/core/errors/result'
import type { TokenRepository } from '@/domain/account/token_repository'
import { UserAccount } from '@/domain/account/user_account'
import type { UserAccountRepository } from '@/domain/account/user_account_repository'
import type { UserPreferencesRepository } from '@/domain/settings/user_preferences_repository'
import { AsyncMutex } from '@/platform/promises/async_mutex'
import { AccountCleanupException } from './account_cleanup_exception'
import type { AccountHooks } from './account_hooks'
import { type AuthState, AuthStateManager, type SessionCheck } from './auth_state_manager'

const signedOut: AuthState = { currentUser: null, accounts: [] }

export class AuthStateManagerImpl extends AuthStateManager {
  private state = signedOut
  private readonly states = new Subject<AuthState>()
  private readonly currentUsers = new Subject<UserAccount | null>()
  private readonly mutex = new AsyncMutex()
  /** By user id. Contains exactly the accounts that are signed in. */
  private readonly tokens = new Map<string, { accessToken: string; refreshToken: string }>()
  /** By user id: grows with each sign-in and sign-out. Queued work of the old session then gives up. */
  private readonly revisions = new Map<string, number>()
  /** By user id: the revision at which the account's live session began. */
  private readonly sessions = new Map<string, number>()
  /** What to tell the user if leaving an account fails, by its id: nothing, or that the sign-in has ended meanwhile. */
  private readonly leaving = new Map<string, () => void>()

  constructor(
    private readonly tokenRepository: TokenRepository,
    private readonly accountRepository: UserAccountRepository,
    private readonly preferences: UserPreferencesRepository,
    private readonly hooks: AccountHooks,
  ) {
    super()
  }

  readonly authStateStream = this.states.asObservable()
  readonly currentUserStream = this.currentUsers.asObservable()

  get currentAuthState(): AuthState {
    return this.state
  }

  /** Loads the accounts that have both tokens and were not signing out. Called once at most, before other methods. */
  initialize(): Promise<void> {
    return this.mutex.synchronized(async () => {
      const leaving = this.preferences.pendingAccountLogouts
      // These sign-outs may have been interrupted: the accounts are not loaded again, and their tokens are deleted. If
      // that fails, the storage reports it, and the next start tries again; this one does not wait for it.
      for (const userId of leaving) this.tokenRepository.deleteTokens(userId).catch(() => {})
      const accounts: UserAccount[] = []
      for (const account of valueOr(await this.accountRepository.getAll(), [])) {
        const { userId } = account
        if (leaving.has(userId)) continue
        const { accessToken, refreshToken } = await this.tokenRepository.getTokens(userId)
        if (!accessToken || !refreshToken) continue
        this.tokens.set(userId, { accessToken, refreshToken })
        this.sessions.set(userId, this.revisionOf(userId))
        accounts.push(account)
      }
      const last = accounts.find((account) => account.userId === this.preferences.lastUserId)
      await this.change({ currentUser: last ?? accounts[0] ?? null, accounts }, () => this.announceAccounts())
    })
  }

  login(account: UserAccount, accessToken: string, refreshToken: string): Promise<void> {
    const { userId } = account
    const revision = this.advance(userId)
    return this.mutex.synchronized(async () => {
      let next = this.state
      try {
        if (this.sessions.delete(userId)) for (const retire of this.hooks.sessionRetired) await retire(userId)
        // The service refuses the old tokens once this installation has signed in again.
        if (this.tokens.has(userId)) this.tokens.set(userId, { accessToken, refreshToken })
        await this.tokenRepository.saveTokens(userId, accessToken, refreshToken)
        const stored = await this.accountRepository.upsert(account)
        if (!stored.ok) throw new Error('The account could not be stored.', { cause: stored.failure })
        await this.preferences.setLastUserId(userId)
        await this.preferences.setAccountLogoutPending(userId, false)
        this.tokens.set(userId, { accessToken, refreshToken })
        const accounts = this.find(userId)
          ? this.state.accounts.map((other) => (other.userId === userId ? account : other))
          : [...this.state.accounts, account]
        next = { currentUser: account, accounts }
      } finally {
        // If the sign-in cannot be stored, for example because the disk is full, an account that was already signed in
        // goes on with the new tokens until the application ends.
        if (this.tokens.has(userId)) {
          this.sessions.set(userId, revision)
          await this.change(next, () => this.announceAccounts())
        }
      }
    })
  }

  switchAccount(userId: string): Promise<void> {
    return this.mutex.synchronized(async () => {
      const account = this.find(userId)
      if (!account) throw new Error(`Account not found: ${userId}`)
      await this.preferences.setLastUserId(userId)
      await this.change({ ...this.state, currentUser: account })
    })
  }

  logoutAccount(userId: string): Promise<void> {
    this.advance(userId)
    const { leftByChoice } = this.hooks
    return this.mutex.synchronized(() => this.signOut(userId, leftByChoice))
  }

  async whileLeaving<T>(userId: string, leave: () => Promise<Result<T>>): Promise<Result<T>> {
    this.leaving.set(userId, () => {})
    try {
      const left = await leave()
      if (!left.ok) this.leaving.get(userId)?.()
      return left
    } finally {
      this.leaving.delete(userId)
    }
  }

  logoutAccountIfCurrent(
    userId: string,
    expectedAccessToken: string | null,
    { isExplained } = { isExplained: false },
  ): Promise<boolean> {
    const revision = this.revisionOf(userId)
    return this.mutex.synchronized(async () => {
      const account = this.find(userId)
      const token = this.tokens.get(userId)?.accessToken
      if (!account || this.revisionOf(userId) !== revision || token !== expectedAccessToken) return false
      this.advance(userId)
      try {
        await this.signOut(userId, [])
      } finally {
        const tellAll = () => {
          if (!isExplained) for (const tell of this.hooks.signInEnded) tell(account)
        }
        if (this.leaving.has(userId)) this.leaving.set(userId, tellAll)
        else tellAll()
      }
      return true
    })
  }

  updateAccountMobile(userId: string, mobileNumber: string): Promise<void> {
    return this.mutex.synchronized(async () => {
      if (!this.find(userId)) return
      const account = new UserAccount(userId, mobileNumber)
      // If the new number cannot be stored, it stays on screen until the application ends. The next sign-in stores it.
      await this.accountRepository.upsert(account)
      const { currentUser, accounts } = this.state
      await this.change({
        currentUser: currentUser?.userId === userId ? account : currentUser,
        accounts: accounts.map((other) => (other.userId === userId ? account : other)),
      })
    })
  }

  updateTokensIfCurrent(
    userId: string,
    {
      accessToken,
      refreshToken,
      expectedRefreshToken,
    }: Parameters<AuthStateManager['updateTokensIfCurrent']>[1],
  ): Promise<boolean> {
    const revision = this.revisionOf(userId)
    return this.mutex.synchronized(async () => {
      const token = this.tokens.get(userId)?.refreshToken
      if (this.revisionOf(userId) !== revision || token !== expectedRefreshToken) return false
      // Stores the new tokens before their first use. After that, the service may refuse the old ones, and after a
      // crash the application would have no others. If the disk is full, the new tokens work until the application ends
      // or a later refresh can store its own. The storage has reported the error.
      await this.tokenRepository.saveTokens(userId, accessToken, refreshToken).catch(() => {})
      this.tokens.set(userId, { accessToken, refreshToken })
      return this.revisionOf(userId) === revision
    })
  }

  // The getters below do not wait for the mutex: requests of other accounts must not wait for a slow sign-out.

  async getAccessTokenFor(userId: string): Promise<string | null> {
    return this.tokens.get(userId)?.accessToken ?? null
  }

  async getRefreshTokenFor(userId: string): Promise<string | null> {
    return this.tokens.get(userId)?.refreshToken ?? null
  }

  captureSession(userId: string): SessionCheck | null {
    const session = this.sessions.get(userId)
    const check = () =>
      session !== undefined &&
      this.revisionOf(userId) === session &&
      this.sessions.get(userId) === session &&
      this.tokens.has(userId)
    return check() ? check : null
  }

  /** Runs every step even if others fail, and removes the account in any case. The errors are thrown at the end. */
  private async signOut(userId: string, lastHooks: AccountHooks['leftByChoice']): Promise<void> {
    const errors: unknown[] = []
    const step = async (work: () => unknown) => {
      try {
        await work()
      } catch (error) {
        errors.push(error)
      }
    }
    await step(() => this.preferences.setAccountLogoutPending(userId, true))
    this.sessions.delete(userId)
    const { sessionRetired, loggingOut, loggedOut } = this.hooks
    // Reads the lists while the hooks run, because a hook can start further subsystems, which add their own hooks.
    for (const hooks of [sessionRetired, loggingOut, loggedOut, lastHooks]) {
      for (const hook of hooks) await step(() => hook(userId))
    }
    await step(() => this.tokenRepository.deleteTokens(userId))
    this.tokens.delete(userId)
    await step(async () => {
      const deleted = await this.accountRepository.delete(userId)
      if (!deleted.ok) throw new Error('The account could not be deleted.', { cause: deleted.failure })
    })
    const accounts = this.state.accounts.filter((account) => account.userId !== userId)
    const { currentUser } = this.state
    const next = currentUser?.userId === userId ? (accounts[0] ?? null) : currentUser
    await this.change({ currentUser: next, accounts }, () => step(() => this.announceAccounts()))
    await step(() => this.preferences.setLastUserId(this.state.currentUser?.userId ?? null))
    if (errors.length > 1) throw new AccountCleanupException(errors)
    if (errors.length === 1) throw errors[0]
  }

  /** Changes the state. Runs `announce`, which tells the services, before the streams emit the new state. */
  private async change(next: AuthState, announce?: () => void | Promise<void>): Promise<void> {
    const { currentUser } = this.state
    this.state = next
    await announce?.()
    this.states.next(next)
    if (next.currentUser !== currentUser) this.currentUsers.next(next.currentUser)
  }

  private find(userId: string): UserAccount | undefined {
    return this.state.accounts.find((account) => account.userId === userId)
  }

  private revisionOf(userId: string): number {
    return this.revisions.get(userId) ?? 0
  }

  private advance(userId: string): number {
    const revision = this.revisionOf(userId) + 1
    this.revisions.set(userId, revision)
    return revision
  }

  private announceAccounts(): void {
    const userIds = this.state.accounts.map((account) => account.userId)
    for (const hook of this.hooks.accountsChanged) hook(userIds)
  }
}
