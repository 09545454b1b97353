/*
 * Calls the methods of SecurityCubit directly and checks its state, the stored flags, the requests
 * and the published events. Service requests stay open until the test answers them, which leaves
 * room for a second call or an account switch in between. The stored flags are a plain record that
 * the test can fill in advance or change later. Most calls are not awaited, because their promises
 * cannot settle before the test has given the answer; the test waits for the answer or for a timer
 * instead.
 */
import { Subject } from 'rxjs'
import { describe, expect, it } from 'vitest'
import {
  CryptoKeyMismatchFailure,
  NetworkFailure,
  StorageFailure,
  UnansweredFailure,
} from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import { UserAccount } from '@/domain/account/user_account'
import type { DomainEvent } from '@/domain/events/domain_event'
import { IdentityRecoveryRequiredDomainEvent } from '@/domain/keys/identity_recovery_required_domain_event'
import { HeldOperation } from '@/presentation/shared/testing/held_operation'
import { SecurityCubit } from './security_cubit'
import { initialSecurityState } from './security_state'

/** Creates a cubit for the account "me". Its requests wait for the test; `remembered` is what the device has stored. */
function openPage(remembered: Record<string, boolean> = {}) {
  const users = new Subject<UserAccount | null>()
  const accounts = { currentUserId: 'me' as string | null, currentUserStream: users }
  const switchTo = (userId: string | null) => {
    // Has to come before the emission: the cubit takes the new account from currentUserId while it
    // handles the stream.
    accounts.currentUserId = userId
    users.next(userId === null ? null : new UserAccount(userId, '+98'))
  }
  const service = {
    backUp: new HeldOperation<string, void>(),
    changeKey: new HeldOperation<string, void>(),
    getHasBackup: new HeldOperation<string, boolean>(),
    enable2FA: new HeldOperation<string, void>(),
    disable2FA: new HeldOperation<string, void>(),
  }
  const storage = { outcome: success() as Result<void> }
  const published: DomainEvent[] = []
  // Carries the id of the account whose stored flags have changed. The fake functions below do not
  // emit here when they store something, so a test has to announce a change itself.
  const changes = new Subject<string>()
  const cubit = new SecurityCubit(
    accounts,
    {
      ...service,
      registeredKey: { hasBackup: service.getHasBackup.call },
      safeguards: {
        changes,
        // Null tells the cubit that nothing is stored, so it can show the backup as unknown
        // instead of missing.
        hasKeyBackup: async (accountId) => success(remembered[`${accountId} backup`] ?? null),
        rememberKeyBackup: async (accountId, exists) => {
          // The value is stored before the outcome is returned, so it is visible to the test even
          // when storing is made to fail.
          remembered[`${accountId} backup`] = exists
          return storage.outcome
        },
        // There is no unknown here: a missing entry counts as switched off.
        is2FAEnabled: async (accountId) => success(remembered[`${accountId} 2FA`] ?? false),
        remember2FA: async (accountId, isEnabled) => {
          remembered[`${accountId} 2FA`] = isEnabled
          return storage.outcome
        },
      },
    },
    { publish: (event) => published.push(event) },
  )
  return { cubit, changes, service, storage, remembered, published, switchTo }
}

/**
 * The stored flags are read one after the other in several promise steps. A timer fires only after
 * all of these have run.
 */
const soon = () => new Promise((resolve) => setTimeout(resolve))

describe('SecurityCubit', () => {
  it('follows the account on screen, whose backup is unknown if nothing is stored about it', async () => {
    const { cubit, switchTo } = openPage({ 'me backup': true, 'me 2FA': true })
    cubit.load()
    await soon()
    expect(cubit.state).toMatchObject({ hasE2EEBackup: true, isBackupStatusKnown: true, is2FAEnabled: true })
    // The cubit was loaded before, so the switch alone makes it load again, now for "other".
    switchTo('other')
    await soon()
    expect(cubit.state).toMatchObject({
      status: 'success',
      backupAccountId: 'other',
      hasE2EEBackup: false,
      isBackupStatusKnown: false,
      is2FAEnabled: false,
    })
  })

  it('shows what a page has stored for the account after it was closed', async () => {
    const { cubit, changes, remembered } = openPage()
    cubit.load()
    await soon()
    Object.assign(remembered, { 'me backup': true, 'me 2FA': true })
    // The filter in the cubit drops this id because "me" is on screen, so the values in the record
    // are not read yet.
    changes.next('other')
    await soon()
    expect(cubit.state).toMatchObject({ hasE2EEBackup: false, is2FAEnabled: false })
    changes.next('me')
    await soon()
    expect(cubit.state).toMatchObject({ status: 'success', hasE2EEBackup: true, is2FAEnabled: true })
  })

  it('makes only one backup when asked twice, and warns if the device cannot store that there is one', async () => {
    const { cubit, service, storage, remembered } = openPage()
    cubit.verifyBackup()
    // Verification leaves status at 'initial', so the backup that follows is not turned away as if
    // a request were running.
    await service.getHasBackup.answer(success(false))
    storage.outcome = failed(new StorageFailure())
    cubit.backUp('blue horse 7')
    // The first call has set status to 'loading' before it starts to wait, so this one returns
    // without a request.
    cubit.backUp('blue horse 7')
    expect(service.backUp.calls).toEqual(['me'])
    await service.backUp.answer(success())
    // The backup has replaced the false that the verification stored, although the outcome of
    // storing was a failure.
    expect(remembered).toEqual({ 'me backup': true })
    expect(cubit.state).toMatchObject({
      status: 'success',
      hasE2EEBackup: true,
      errorMessage: 'label.e2ee_backup_flag_sync_failed',
    })
  })

  it('requests the recovery of the key if another device has changed it, but not after other errors', async () => {
    const { cubit, service, published } = openPage()
    // The second argument is rotateKey, which directs the request to changeKey. Without it, the
    // later call goes to backUp.
    cubit.backUp('blue horse 7', true)
    await service.changeKey.answer(failed(new NetworkFailure()))
    expect([cubit.state.errorMessage, published]).toEqual(['errors.network', []])
    // A failed attempt leaves status at 'failure' and not at 'loading', so another one is let
    // through.
    cubit.backUp('blue horse 7')
    await service.backUp.answer(failed(new CryptoKeyMismatchFailure()))
    expect(cubit.state).toMatchObject({
      status: 'failure',
      errorMessage: 'errors.identity.changed_elsewhere',
    })
    expect(published).toEqual([new IdentityRecoveryRequiredDomainEvent('me')])
  })

  it('asks the user to try again if no answer comes, because no page shows whether the password was set', async () => {
    const { cubit, service } = openPage()
    cubit.enable2FA('secret', 'me@mail')
    // The expected text is the one that askToRepeat chooses for this failure.
    await service.enable2FA.answer(failed(new UnansweredFailure()))
    expect(cubit.state.errorMessage).toBe('errors.unanswered_repeat')
  })

  it('uses only the answer to the newer of two requests', async () => {
    const { cubit, service, remembered } = openPage()
    cubit.verifyBackup()
    // A running verification does not hold back another one. Both requests go out, and the second
    // makes the first obsolete.
    cubit.verifyBackup()
    await service.getHasBackup.answer(success(false))
    // The outdated false was not even stored; otherwise the record would contain "me backup" by
    // now.
    expect([cubit.state.backupVerificationStatus, remembered]).toEqual(['loading', {}])
    await service.getHasBackup.answer(success(true))
    expect([cubit.state.hasE2EEBackup, remembered]).toEqual([true, { 'me backup': true }])
  })

  // The names serve both as methods of the cubit and as requests of the fake service, so a row
  // needs only one of them.
  it.each([
    { request: 'backUp', kept: { 'me backup': true } },
    { request: 'enable2FA', kept: { 'me 2FA': true } },
    { request: 'disable2FA', kept: { 'me 2FA': false } },
  ] as const)('records $request for its own account and shows it for no other', async ({ request, kept }) => {
    const { cubit, service, remembered, switchTo } = openPage()
    // Only enable2FA needs an email. The other two work with the password alone, and backUp then
    // keeps rotateKey at false.
    if (request === 'enable2FA') cubit.enable2FA('secret', 'me@mail')
    else cubit[request]('secret')
    // This cubit was never loaded, so the switch resets its state instead of loading the flags of
    // "other".
    switchTo('other')
    await service[request].answer(success())
    expect(remembered).toEqual(kept)
    // Compares every field with the initial state, so any trace of the late answer would be
    // noticed.
    expect(cubit.state).toEqual(initialSecurityState)
  })
})
