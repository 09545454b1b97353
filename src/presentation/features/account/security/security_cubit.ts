/*
 * Holds the state behind the security pages and carries out their requests for the current
 * account. Each operation notes the account id, begins a request that makes earlier ones obsolete,
 * waits for the service or the device, and patches the state only if its request is still wanted.
 * Successful changes go to the device's safeguards before that check, so they are kept even if the
 * user has moved on. An account switch ends all running requests and either loads again or resets
 * the state.
 */
import { filter } from 'rxjs'
import type { AccountSafeguards } from '@/application/account/account_safeguards'
import type { AuthStateManager } from '@/application/account/auth_state_manager'
import type { Disable2FAUseCase } from '@/application/account/disable_2fa_use_case'
import type { Enable2FAUseCase } from '@/application/account/enable_2fa_use_case'
import { TypedPassword } from '@/application/account/typed_password'
import type { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import type { BackupE2eeUseCase } from '@/application/keys/backup_e2ee_use_case'
import type { ChangeE2EEKeyUseCase } from '@/application/keys/change_e2ee_key_use_case'
import type { RegisteredKey } from '@/application/keys/registered_key'
import { askToRepeat, CryptoKeyMismatchFailure } from '@/core/errors/failure'
import { type Result, valueOr } from '@/core/errors/result'
import type { TextKey } from '@/core/texts/text_table'
import { IdentityRecoveryRequiredDomainEvent } from '@/domain/keys/identity_recovery_required_domain_event'
import { Cubit } from '@/platform/state_holders/cubit'
import { initialSecurityState, type SecurityState } from './security_state'

/**
 * Lists just the members the cubit uses, so plain objects can take the place of the use cases.
 * Picking all keys of AccountSafeguards keeps its public members only, which lets an object
 * literal match the type.
 */
export interface SecurityServices {
  backUp: Pick<BackupE2eeUseCase, 'call'>
  changeKey: Pick<ChangeE2EEKeyUseCase, 'call'>
  enable2FA: Pick<Enable2FAUseCase, 'call'>
  disable2FA: Pick<Disable2FAUseCase, 'call'>
  registeredKey: Pick<RegisteredKey, 'hasBackup'>
  safeguards: Pick<AccountSafeguards, keyof AccountSafeguards>
}

const signedOut = { status: 'failure', errorMessage: 'errors.authentication' } as const

/**
 * The key backup and the two-step verification of the account on screen. Each security page has its own instance. A
 * change is always recorded for the account that has made it, but shown only while this account is on screen and has
 * made no newer request.
 */
export class SecurityCubit extends Cubit<SecurityState> {
  /**
   * Decides how the cubit reacts to events from outside. An instance that was never loaded ignores
   * stored changes, so a page that only sends a request is not put back to 'loading' by them.
   */
  private wasLoaded = false
  private readonly password = new TypedPassword()

  constructor(
    private readonly accounts: Pick<AuthStateManager, 'currentUserId' | 'currentUserStream'>,
    private readonly services: SecurityServices,
    private readonly domainEvents: DomainEventPublisher,
  ) {
    super(initialSecurityState)
    // Remembers the last account seen, because the stream can emit the same account again. Without
    // the comparison, such an emission would discard a running request.
    let accountId = accounts.currentUserId
    this.own(
      accounts.currentUserStream.subscribe((user) => {
        const isSame = (user?.userId ?? null) === accountId
        accountId = user?.userId ?? null
        if (!isSame) this.changeAccount()
      }),
    )
    // Loads again after each change that was stored for the account, for example by a page that was closed while
    // saving.
    const news = services.safeguards.changes.pipe(
      filter((changed) => this.wasLoaded && changed === accounts.currentUserId),
    )
    this.own(news.subscribe(() => void this.load()))
  }

  /**
   * Reads both flags from the device, without asking the service. An unreadable two-step flag
   * counts as off, but an unreadable backup flag makes the loading fail.
   */
  async load(): Promise<void> {
    this.wasLoaded = true
    const accountId = this.accounts.currentUserId
    // Begun before the first wait, so that a later request or an account switch can outdate this
    // one while it reads.
    const wanted = this.beginFor(accountId)
    this.patch({
      status: 'loading',
      isBackupStatusKnown: false,
      backupAccountId: accountId,
      errorMessage: null,
    })
    if (accountId === null) return this.patch(signedOut)
    const is2FAEnabled = valueOr(await this.services.safeguards.is2FAEnabled(accountId), false)
    const hasBackup = await this.services.safeguards.hasKeyBackup(accountId)
    if (!wanted()) return
    if (!hasBackup.ok) {
      return this.patch({ status: 'failure', is2FAEnabled, errorMessage: hasBackup.failure.messageKey })
    }
    // Null from the device means that nothing is stored: it gives hasE2EEBackup false and
    // isBackupStatusKnown false. A stored false gives false and true, so a page can tell "no
    // backup" from "not known".
    this.patch({
      status: 'success',
      is2FAEnabled,
      hasE2EEBackup: hasBackup.value ?? false,
      isBackupStatusKnown: hasBackup.value !== null,
    })
  }

  /** Asks the service whether there is a key backup. */
  async verifyBackup(): Promise<void> {
    const accountId = this.accounts.currentUserId
    const wanted = this.beginFor(accountId)
    // The progress is shown in backupVerificationStatus, while status returns to 'initial' and no
    // longer shows the result of an earlier request.
    this.patch({
      status: 'initial',
      backupVerificationStatus: 'loading',
      isBackupStatusKnown: false,
      backupAccountId: accountId,
      errorMessage: null,
    })
    const fail = (errorMessage: TextKey) => this.patch({ backupVerificationStatus: 'failure', errorMessage })
    if (accountId === null) return fail(signedOut.errorMessage)
    const hasBackup = await this.services.registeredKey.hasBackup(accountId)
    // An outdated answer is dropped before it is stored, unlike a completed change: it could
    // overwrite what a newer request has found out.
    if (!wanted()) return
    if (!hasBackup.ok) return fail(hasBackup.failure.messageKey)
    await this.recordBackup(accountId, hasBackup.value, wanted, { backupVerificationStatus: 'success' })
  }

  /** Makes a key backup, or changes its password. `rotateKey`: the account also gets a new key. */
  backUp(password: string, rotateKey = false): Promise<void> {
    const { backUp, changeKey } = this.services
    // Here call is the method of the use case and not the one that JavaScript functions have, so
    // accountId is an ordinary first argument.
    return this.changeBackup((accountId) => (rotateKey ? changeKey : backUp).call(accountId, { password }))
  }

  /** Records whether there is a key backup, as another page has reported. */
  async noteBackup(hasBackup: boolean): Promise<void> {
    const accountId = this.accounts.currentUserId
    if (accountId === null) return this.patch({ ...signedOut, isBackupStatusKnown: false })
    // Begins a request although the service is not asked, so that an answer still on its way
    // cannot replace the reported value.
    await this.recordBackup(accountId, hasBackup, this.beginFor(accountId), { status: 'success' })
  }

  enable2FA(password: string, email: string): Promise<void> {
    return this.change2FA(true, (accountId) => this.services.enable2FA.call(accountId, { password, email }))
  }

  disable2FA(typed: string): Promise<void> {
    // The request uses the password that TypedPassword passes to the callback, not the typed text
    // directly. The same TypedPassword serves all attempts on this cubit.
    return this.change2FA(false, (accountId) =>
      this.password.send(typed, (currentPassword) =>
        this.services.disable2FA.call(accountId, { currentPassword }),
      ),
    )
  }

  /** Records that another page has switched two-step verification on or off. */
  async note2FA(is2FAEnabled: boolean): Promise<void> {
    const accountId = this.accounts.currentUserId
    if (accountId === null) return this.patch(signedOut)
    await this.services.safeguards.remember2FA(accountId, is2FAEnabled)
    // The account may have changed while the flag was being stored. Only the flag is patched, so
    // status keeps describing the cubit's own request.
    if (this.accounts.currentUserId === accountId) this.patch({ is2FAEnabled })
  }

  private changeAccount(): void {
    // Begun only to outdate the running requests. Comparing ids would not be enough: after a
    // switch from "me" to "other" and back, an old request of "me" would match again.
    this.beginFor(null)
    if (this.wasLoaded) void this.load()
    else this.emit({ ...initialSecurityState, ...(this.accounts.currentUserId === null && signedOut) })
  }

  /**
   * Returns a check to be repeated after each wait. It turns false as soon as another request
   * begins or the account on screen is no longer the given one.
   */
  private beginFor(accountId: string | null): () => boolean {
    return this.begin('request', () => this.accounts.currentUserId === accountId)
  }

  /**
   * Shared path of making a backup and changing its key. It does nothing while status is
   * 'loading', which also covers a running load.
   */
  private async changeBackup(change: (accountId: string) => Promise<Result<void>>): Promise<void> {
    if (this.state.status === 'loading') return
    const accountId = this.accounts.currentUserId
    const { backupAccountId } = this.state
    // The state may describe the backup of a certain account. If that is "me" while "other" is
    // current, the change is refused as if nobody were signed in. Null means that no account was
    // noted yet, and lets the change pass.
    if (accountId === null || (backupAccountId !== null && backupAccountId !== accountId)) {
      return this.patch({ ...signedOut, isBackupStatusKnown: false })
    }
    const wanted = this.beginFor(accountId)
    this.patch({ status: 'loading', errorMessage: null })
    const changed = await change(accountId)
    // Goes on without asking wanted first, because the backup now exists and has to be recorded
    // for its account in any case. recordBackup makes the check before it touches the state.
    if (changed.ok) return this.recordBackup(accountId, true, wanted, { status: 'success' })
    // A failure has changed nothing worth storing. Returning here also prevents a request for key
    // recovery after the user has left the account.
    if (!wanted()) return
    if (changed.failure instanceof CryptoKeyMismatchFailure) {
      // Another device has changed the key. No password can help until this device has the new key, too.
      this.patch({ status: 'failure', errorMessage: 'errors.identity.changed_elsewhere' })
      this.domainEvents.publish(new IdentityRecoveryRequiredDomainEvent(accountId))
    } else {
      this.patch({ status: 'failure', errorMessage: askToRepeat(changed.failure).messageKey })
    }
  }

  /**
   * Stores on this device whether there is a backup. This is only a cache for the screens: the service has the
   * authoritative answer.
   */
  private async recordBackup(
    accountId: string,
    hasE2EEBackup: boolean,
    wanted: () => boolean,
    outcome: Partial<SecurityState>,
  ): Promise<void> {
    const saved = await this.services.safeguards.rememberKeyBackup(accountId, hasE2EEBackup)
    if (!wanted()) return
    // A failed save does not undo the outcome: after a backup, status is 'success' and
    // errorMessage holds the warning. The flag still counts as known, since it does not come from
    // the device.
    this.patch({
      ...outcome,
      hasE2EEBackup,
      isBackupStatusKnown: true,
      backupAccountId: accountId,
      errorMessage: saved.ok ? null : 'label.e2ee_backup_flag_sync_failed',
    })
  }

  /**
   * Follows the same order as changeBackup: refuse while loading, send, store, then show. The new
   * value is stored under the id noted at the start, even if another account is on screen by then.
   */
  private async change2FA(
    is2FAEnabled: boolean,
    change: (accountId: string) => Promise<Result<void>>,
  ): Promise<void> {
    if (this.state.status === 'loading') return
    const accountId = this.accounts.currentUserId
    if (accountId === null) return this.patch(signedOut)
    const wanted = this.beginFor(accountId)
    this.patch({ status: 'loading', errorMessage: null })
    const changed = await change(accountId)
    if (changed.ok) {
      await this.services.safeguards.remember2FA(accountId, is2FAEnabled)
      // Checked only after storing, because the account can also change during that wait.
      if (wanted()) this.patch({ status: 'success', is2FAEnabled })
    } else if (wanted()) {
      this.patch({ status: 'failure', errorMessage: askToRepeat(changed.failure).messageKey })
    }
  }
}
