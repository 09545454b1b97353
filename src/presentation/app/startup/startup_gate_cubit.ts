import type { Observable } from 'rxjs'
import { CryptoKeyMismatchFailure, type Failure, NetworkFailure } from '@/core/errors/failure'
import type { Result } from '@/core/errors/result'
import type { TextKey } from '@/core/texts/text_table'
import type { IdentityRecoveryAction } from '@/domain/keys/identity_recovery_action'
import type { IdentityStatus } from '@/domain/keys/identity_status'
import { Cubit } from '@/platform/state_holders/cubit'

/** What the gate checks and does for its account. `Session` is an onboarding that is not finished. */
export interface StartupGateActions<Session> {
  /** Whether the account is still the one on screen. */
  isCurrent(): boolean
  /** Loads and starts the parts of the application that only signed-in accounts need. */
  prepare(): Promise<Result<unknown>>
  /** Whether another device has changed the key, and the user has not dealt with that on this device yet. */
  hasPendingRecovery(): Promise<boolean>
  clearPendingRecovery(): Promise<unknown>
  /** `mayBeReplaced`: another device may have replaced the key, so a key on this device proves nothing. */
  checkIdentity(state: { mayBeReplaced: boolean }): Promise<Result<IdentityStatus>>
  /** Creates a key for the account, or registers the existing one. Returns at once if it is registered already. */
  registerIdentity(): Promise<Result<unknown>>
  saveHasBackup(hasBackup: boolean): Promise<unknown>
  /** After a success, awaits `onRecovered` and closes the page. Returns true if the key was restored or replaced. */
  openRecovery(action: IdentityRecoveryAction, onRecovered: () => Promise<unknown>): Promise<boolean>
  /** Returns null if the profile is complete. */
  loadOnboarding(): Promise<Result<Session | null>>
  /** Returns true if the user has completed the onboarding. */
  openOnboarding(session: Session): Promise<boolean>
}

export type StartupGateState =
  | { phase: 'checking' }
  | { phase: 'failed'; errorKey: TextKey }
  /** The home page can be used. `isReady` is false if the user has left a step undone. */
  | { phase: 'open'; isReady: boolean }

/** The result of one run through all steps. */
type Outcome = StartupGateState | 'again' | 'stopped'

const checking: StartupGateState = { phase: 'checking' }
const undone: StartupGateState = { phase: 'open', isReady: false }
const failed = (failure: Failure): StartupGateState => ({ phase: 'failed', errorKey: failure.messageKey })

/**
 * Makes sure that an account has what it needs before its home page is used: a key on this device, which may have to be
 * restored, and a complete profile. Each step checks after its waits whether the account is still on screen.
 */
export class StartupGateCubit<Session> extends Cubit<StartupGateState> {
  private isRunning = false
  private recovery: Promise<boolean> | null = null

  /** `recoveryRequests` emits when another device has given the account a new key. */
  constructor(
    private readonly actions: StartupGateActions<Session>,
    recoveryRequests: Observable<unknown>,
  ) {
    super(checking)
    this.own(recoveryRequests.subscribe(() => void this.recoverRotatedIdentity()))
  }

  /** Runs the steps one after another; a second call while they run changes nothing. */
  readonly run = async (): Promise<void> => {
    if (this.isRunning) return
    this.isRunning = true
    try {
      let outcome: Outcome
      do {
        this.emit(checking)
        outcome = await this.settle()
      } while (outcome === 'again' && this.isActive)
      if (typeof outcome === 'object' && this.isActive) this.emit(outcome)
    } finally {
      this.isRunning = false
    }
  }

  private async recoverRotatedIdentity(): Promise<void> {
    if (await this.openRecoveryForRotation()) await this.run()
  }

  private get isActive(): boolean {
    return !this.isClosed && this.actions.isCurrent()
  }

  private async settle(): Promise<Outcome> {
    const prepared = await this.actions.prepare()
    if (!this.isActive) return 'stopped'
    if (!prepared.ok) return failed(prepared.failure)
    if (await this.actions.hasPendingRecovery()) {
      return (await this.openRecoveryForRotation()) ? 'again' : undone
    }
    if (!this.isActive) return 'stopped'
    const identity = await this.settleIdentity()
    if (identity !== 'settled') return identity
    return this.isActive ? this.settleProfile() : 'stopped'
  }

  private async settleIdentity(): Promise<'settled' | Outcome> {
    const status = await this.actions.checkIdentity({ mayBeReplaced: false })
    if (!this.isActive) return 'stopped'
    // Without an answer, there may be a key to restore. So the user can try again, but is not offered a new key.
    if (!status.ok) return failed(status.failure)
    if (status.value === 'ready') {
      // Registers the key in the background if necessary, because the application must also start without a network.
      void this.finishRegistration()
      return 'settled'
    }
    await this.actions.saveHasBackup(status.value === 'backedUp')
    if (status.value !== 'none') {
      return this.recoverOrStop(status.value === 'lost' ? 'reset' : 'recover')
    }
    const registered = await this.actions.registerIdentity()
    if (registered.ok) return 'settled'
    // The device may have a key now, which is enough for the next run. That run registers it in the background.
    if (registered.failure instanceof NetworkFailure) return 'again'
    return registered.failure instanceof CryptoKeyMismatchFailure
      ? this.recoverOrStop('recover')
      : failed(registered.failure)
  }

  private async finishRegistration(): Promise<void> {
    const registered = await this.actions.registerIdentity()
    if (!registered.ok && registered.failure instanceof CryptoKeyMismatchFailure) {
      await this.recoverRotatedIdentity()
    }
  }

  private async settleProfile(): Promise<Outcome> {
    const session = await this.actions.loadOnboarding()
    if (!this.isActive) return 'stopped'
    if (!session.ok) return failed(session.failure)
    const isReady = session.value === null || (await this.actions.openOnboarding(session.value))
    return { phase: 'open', isReady }
  }

  private async recoverOrStop(action: IdentityRecoveryAction): Promise<Outcome> {
    return (await this.openRecovery(action)) ? 'again' : undone
  }

  private async openRecoveryForRotation(): Promise<boolean> {
    if (this.recovery) return this.recovery
    const status = await this.actions.checkIdentity({ mayBeReplaced: true })
    if (status.ok && status.value === 'ready') {
      await this.actions.clearPendingRecovery()
      return true
    }
    // Suggests "reset" only if there is certainly no backup: a timeout must not lead users to give up their key.
    return this.openRecovery(status.ok && status.value !== 'backedUp' ? 'reset' : 'recover')
  }

  /** Opens the recovery page. If it is open already, returns its result. */
  private openRecovery(action: IdentityRecoveryAction): Promise<boolean> {
    if (this.recovery) return this.recovery
    if (!this.isActive) return Promise.resolve(false)
    this.recovery = this.actions
      .openRecovery(action, () => this.actions.clearPendingRecovery())
      .finally(() => {
        this.recovery = null
      })
    return this.recovery
  }
}
