/*
 * Runs SecurityBloc against in-memory fakes and checks its state, its requests, the remembered
 * flags and the published events. The fakes from openPage keep requests to the service pending
 * until a test answers them, whereas reads and writes on the device finish by themselves. A test
 * can therefore switch the account or add a second event while a request is pending, and then
 * answer it and look at the outcome. Each test calls openPage for fresh fakes, so they share no
 * memory.
 */
import { Subject } from 'rxjs'
import { describe, expect, it } from 'vitest'
import { CryptoKeyMismatchFailure, NetworkFailure, StorageFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import { UserAccount } from '@/domain/account/user_account'
import type { DomainEvent } from '@/domain/events/domain_event'
import { IdentityRecoveryRequiredDomainEvent } from '@/domain/keys/identity_recovery_required_domain_event'
import type { UserSetting } from '@/domain/settings/user_setting'
import { HeldOperation } from '@/presentation/shared/testing/held_operation'
import { SecurityBloc } from './security_bloc'
import {
  ChangeE2EEBackupKeyEvent,
  CreateE2EEBackupEvent,
  Disable2FAEvent,
  Enable2FAEvent,
  LoadSecuritySettingsEvent,
  VerifyE2EEBackupStatusEvent,
} from './security_event'

/** A bloc of the account "me" whose requests wait; what the device remembers of each account is at hand at once. */
function openPage(remembered: Record<string, boolean> = {}) {
  // A plain Subject does not replay anything, so the first account can only be learned from
  // currentUserId. The stream tells about later switches.
  const users = new Subject<UserAccount | null>()
  const accounts = { currentUserId: 'me' as string | null, currentUserStream: users }
  const switchTo = (userId: string | null) => {
    // The id changes before the stream emits, so a listener that reads currentUserId during the
    // notification already finds the new account.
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
  // Wrapped in an object so that a test can replace the outcome later: the save functions read it
  // at the time of each call.
  const storage = { outcome: success() as Result<void> }
  const published: DomainEvent[] = []
  const saved = new Subject<UserSetting>()
  const bloc = new SecurityBloc(
    accounts,
    {
      ...service,
      getCachedHasBackup: {
        // Null means that nothing is remembered, which is different from a remembered false. The
        // keys consist of account and topic, as in "me backup".
        call: async (accountId) => success(remembered[`${accountId} backup`] ?? null),
      },
      saveHasBackup: {
        call: async (accountId, { hasBackup }) => {
          // Written even if the outcome is a failure, so a test can see which value the bloc tried
          // to save.
          remembered[`${accountId} backup`] = hasBackup
          return storage.outcome
        },
      },
      getIs2FAEnabled: { call: async (accountId) => success(remembered[`${accountId} 2FA`] ?? false) },
      saveIs2FAEnabled: {
        call: async ({ userId, enabled }) => {
          remembered[`${userId} 2FA`] = enabled
          return storage.outcome
        },
      },
    },
    { publish: (event) => published.push(event) },
    { saved },
  )
  return { bloc, saved, service, storage, remembered, published, switchTo }
}

/**
 * Waits for a timer. By then the chains of resolved promises behind the device's answers have run,
 * and the state can be checked.
 */
const soon = () => new Promise((resolve) => setTimeout(resolve))

describe('SecurityBloc', () => {
  it('follows the account on screen, and does not know of a backup before the service has told', async () => {
    const { bloc, switchTo } = openPage({ 'me backup': true, 'me 2FA': true })
    bloc.add(new LoadSecuritySettingsEvent())
    await soon()
    expect(bloc.state).toMatchObject({ hasE2EEBackup: true, isBackupStatusKnown: true, is2FAEnabled: true })
    // No load event is added for the new account: the bloc has to react to the stream. Nothing is
    // remembered for "other", so its backup is unknown, while two-step verification falls back to
    // false.
    switchTo('other')
    await soon()
    expect(bloc.state).toMatchObject({
      status: 'success',
      backupAccountId: 'other',
      hasE2EEBackup: false,
      isBackupStatusKnown: false,
      is2FAEnabled: false,
    })
  })

  it('shows what a page records of the account after it was left', async () => {
    const { bloc, saved, remembered } = openPage()
    bloc.add(new LoadSecuritySettingsEvent())
    await soon()
    // Changes the memory without a signal, so the bloc has no reason yet to read it again.
    Object.assign(remembered, { 'me backup': true, 'me 2FA': true })
    // This signal belongs to another account. The old values must stay, although newer ones are
    // already in memory.
    saved.next({ accountId: 'other', key: 'security.e2ee.has_backup', value: 'true' })
    await soon()
    expect(bloc.state).toMatchObject({ hasE2EEBackup: false, is2FAEnabled: false })
    // The signal names only the backup setting, but the two-step flag has to be up to date
    // afterwards as well.
    saved.next({ accountId: 'me', key: 'security.e2ee.has_backup', value: 'true' })
    await soon()
    expect(bloc.state).toMatchObject({ status: 'success', hasE2EEBackup: true, is2FAEnabled: true })
  })

  it('makes one backup, however often it is asked, and warns when the device cannot remember it', async () => {
    const { bloc, service, storage, remembered } = openPage()
    bloc.add(new VerifyE2EEBackupStatusEvent())
    await service.getHasBackup.answer(success(false))
    // Set only after the verification, so that the failure hits the save that follows the backup.
    storage.outcome = failed(new StorageFailure())
    bloc.add(new CreateE2EEBackupEvent('blue horse 7'))
    // Arrives while the first request is still pending, and must not cause a second one.
    bloc.add(new CreateE2EEBackupEvent('blue horse 7'))
    expect(service.backUp.calls).toEqual(['me'])
    await service.backUp.answer(success())
    expect(remembered).toEqual({ 'me backup': true })
    // The backup was made even though the device could not save the flag. The state is therefore a
    // success that carries a warning.
    expect(bloc.state).toMatchObject({
      status: 'success',
      hasE2EEBackup: true,
      errorMessage: 'label.e2ee_backup_flag_sync_failed',
    })
  })

  it('asks for the recovery of a key that another device has changed, and for nothing else', async () => {
    const { bloc, service, published } = openPage()
    // With true the event leads to the changeKey request, with false, as further down, to backUp.
    bloc.add(new ChangeE2EEBackupKeyEvent('blue horse 7', true))
    await service.changeKey.answer(failed(new NetworkFailure()))
    expect([bloc.state.errorMessage, published]).toEqual(['errors.network', []])
    bloc.add(new ChangeE2EEBackupKeyEvent('blue horse 7', false))
    await service.backUp.answer(failed(new CryptoKeyMismatchFailure()))
    expect(bloc.state).toMatchObject({
      status: 'failure',
      errorMessage: 'errors.identity.changed_elsewhere',
    })
    expect(published).toEqual([new IdentityRecoveryRequiredDomainEvent('me')])
  })

  it('takes the newer of two answers', async () => {
    const { bloc, service, remembered } = openPage()
    bloc.add(new VerifyE2EEBackupStatusEvent())
    bloc.add(new VerifyE2EEBackupStatusEvent())
    // Answers the older request. Its false must reach neither the state nor the memory, so the
    // status is still loading and nothing is remembered.
    await service.getHasBackup.answer(success(false))
    expect([bloc.state.backupVerificationStatus, remembered]).toEqual(['loading', {}])
    await service.getHasBackup.answer(success(true))
    expect([bloc.state.hasE2EEBackup, remembered]).toEqual([true, { 'me backup': true }])
  })

  // Each row names an event, the request it causes and the entire memory expected afterwards. The
  // explicit false in the last row proves a write, because the memory starts empty.
  it.each([
    { event: new CreateE2EEBackupEvent('blue horse 7'), request: 'backUp', kept: { 'me backup': true } },
    { event: new Enable2FAEvent('secret', 'me@mail'), request: 'enable2FA', kept: { 'me 2FA': true } },
    { event: new Disable2FAEvent('secret'), request: 'disable2FA', kept: { 'me 2FA': false } },
  ] as const)(
    'records $request for its own account, and shows it to no other',
    async ({ event, request, kept }) => {
      const { bloc, service, remembered, switchTo } = openPage()
      bloc.add(event)
      // The account changes while the request is pending, so the answer comes when "me" is no
      // longer on screen.
      switchTo('other')
      await service[request].answer(success())
      // Compares the whole memory, so an additional entry for "other" would fail the test, too.
      expect(remembered).toEqual(kept)
      expect(bloc.state).toMatchObject({
        status: 'failure',
        errorMessage: 'errors.authentication',
        hasE2EEBackup: false,
        is2FAEnabled: false,
      })
    },
  )
})
