import type { Observable } from 'rxjs'
import { CryptoKeyMismatchFailure, type Failure, NetworkFailure } from '@/core/errors/failure'
import type { Result } from '@/core/errors/result'
import type { TextKey } from '@/core/texts/text_table'
import type { IdentityRecoveryAction } from '@/domain/keys/identity_recovery_action'
import type { IdentityStatus } from '@/domain/keys/identity_status'
import { Cubit } from '@/platform/state_holders/cubit'

/** What the gate asks and does for its one account; `Session` is an onboarding that is not finished. */
export interface StartupGateActions<Session> {
  /** Whether the account is still the one on screen. */
  isCurrent(): boolean
  /** Brings what works for signed-in accounts. */
  prepare(): Promise<Result<unknown>>
  /** Another device has changed the key, and this one was closed before the user dealt with it. */
  hasPendingRecovery(): Promise<boolean>
  clearPendingRecovery(): Promise<unknown>
  /** `mayBeReplaced`: by another device, whatever key there is here. */
  checkIdentity(state: { mayBeReplaced: boolean }): Promise<Result<IdentityStatus>>
  /** Gives the account a key, or registers the one that it has; at once when there is nothing to do. */
  registerIdentity(): Promise<Result<unknown>>
  saveHasBackup(hasBackup: boolean): Promise<unknown>
  /** `onRecovered` ends before the page closes. True when the key was restored or replaced. */
  openRecovery(action: IdentityRecoveryAction, onRecovered: () => Promise<unknown>): Promise<boolean>
  /** Null when nothing is left to do. */
  loadOnboarding(): Promise<Result<Session | null>>
  /** True when the user has come to its end. */
  openOnboarding(session: Session): Promise<boolean>
}

export type StartupGateState =
  | { phase: 'checking' }
  | { phase: 'failed'; errorKey: TextKey }
  /** The home page takes input. `isReady` is false when something was left undone. */
  | { phase: 'open'; isReady: boolean }

/** What one round through the steps comes to. */
type Outcome = StartupGateState | 'again' | 'stopped'

const checking: StartupGateState = { phase: 'checking' }
const undone: StartupGateState = { phase: 'open', isReady: false }
const failed = (failure: Failure): StartupGateState => ({ phase: 'failed', errorKey: failure.messageKey })

/**
 * Settles what an account needs before its home page may be used: a recovery that is due, a key on this device,
 * a profile with a name. A step that waits asks afterwards whether the account is still on screen.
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

  /** Runs all steps; a second call while they run changes nothing. */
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
    // Without an answer nobody knows whether there is a key to recover: better ask again than offer a new one.
    if (!status.ok) return failed(status.failure)
    if (status.value === 'ready') {
      // Perhaps the service does not know the key yet. That must not hold up a start without a network.
      void this.finishRegistration()
      return 'settled'
    }
    await this.actions.saveHasBackup(status.value === 'backedUp')
    if (status.value !== 'none') {
      return this.recoverOrStop(status.value === 'lost' ? 'reset' : 'recover')
    }
    const registered = await this.actions.registerIdentity()
    if (registered.ok) return 'settled'
    // The device has a key now, which is all that the next round asks for; it is registered as soon as possible.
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
    // "reset" only on the service's word that there is no backup: no time-out may lead a user to give up the key.
    return this.openRecovery(status.ok && status.value !== 'backedUp' ? 'reset' : 'recover')
  }

  /** There is never more than one recovery page. */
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
