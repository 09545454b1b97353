/*
 * Runs the start-up gate with scripted actions, and compares its final state together with a log
 * of side effects. Each table row covers one call of `run`. The separate tests after the table
 * cover a repeated run, overlapping reasons for a recovery, and a change of account in the middle
 * of a check.
 */
import { Subject } from 'rxjs'
import { describe, expect, it } from 'vitest'
import { CryptoKeyMismatchFailure, NetworkFailure, StorageFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import type { IdentityStatus } from '@/domain/keys/identity_status'
import { type StartupGateActions, StartupGateCubit, type StartupGateState } from './startup_gate_cubit'

type Actions = StartupGateActions<string>

/**
 * Creates a gate for an account that lacks nothing, except for `changes`. `steps` lists recoveries and what is saved.
 */
function gate(changes: Partial<Actions> = {}) {
  const steps: string[] = []
  const actions: Actions = {
    isCurrent: () => true,
    prepare: async () => success(),
    hasPendingRecovery: async () => false,
    clearPendingRecovery: async () => steps.push('cleared'),
    // The two answers differ because the gate asks twice for different reasons: the normal step
    // passes false, and a recovery after a key change passes true. The second answer leads to
    // `recover`, not `reset`.
    checkIdentity: async ({ mayBeReplaced }) => success(mayBeReplaced ? 'backedUp' : 'ready'),
    registerIdentity: async () => success(),
    saveHasBackup: async (hasBackup) => steps.push(`backup ${hasBackup}`),
    // Answers like a user who leaves the page without recovering, so a run ends as `undone`
    // instead of starting again.
    openRecovery: async (action) => {
      steps.push(action)
      return false
    },
    loadOnboarding: async () => success(null),
    openOnboarding: async () => true,
    ...changes,
  }
  const recoveryRequests = new Subject<void>()
  return { cubit: new StartupGateCubit(actions, recoveryRequests), steps, recoveryRequests }
}

/** Returns the given values one after another, and the last one from then on. */
const inTurn =
  <T>(...answers: T[]) =>
  async () => {
    // `answers` is shared by all calls of the returned function, and loses its first entry while
    // more than one is left. So `inTurn(true, false)` gives true, then false, then false again.
    const [next, ...rest] = answers
    if (rest.length > 0) answers.shift()
    return next as T
  }

const ready: StartupGateState = { phase: 'open', isReady: true }
const undone: StartupGateState = { phase: 'open', isReady: false }
const noNetwork = failed(new NetworkFailure())

describe('StartupGateCubit', () => {
  // A row holds the name, the changed actions, the final state and the expected log. For example,
  // `lost` first saves that there is no backup, which logs `backup false`, and then opens `reset`.
  // Rows with a pending recovery log no `backup` entry, because that recovery is settled before
  // the identity step.
  it.each<[string, Partial<Actions>, StartupGateState, string[]]>([
    [
      'lets a complete account in, also without a network',
      { registerIdentity: async () => noNetwork },
      ready,
      [],
    ],
    ['gives a new account its key', { checkIdentity: async () => success('none') }, ready, ['backup false']],
    [
      'does not wait for the service to know the new key',
      {
        checkIdentity: inTurn<Result<IdentityStatus>>(success('none'), success('ready')),
        // The first pass finds no key, and this failure makes it end with `again`. The second pass
        // finds `ready` and opens the gate, although the registration in the background fails once
        // more. The backup is therefore saved only once.
        registerIdentity: async () => noNetwork,
      },
      ready,
      ['backup false'],
    ],
    [
      'shows an error when it is unknown whether there is a key',
      { checkIdentity: async () => noNetwork },
      { phase: 'failed', errorKey: 'errors.network' },
      [],
    ],
    [
      'recovers a key from its backup',
      { checkIdentity: async () => success('backedUp') },
      undone,
      ['backup true', 'recover'],
    ],
    [
      'replaces a key without a backup',
      { checkIdentity: async () => success('lost') },
      undone,
      ['backup false', 'reset'],
    ],
    ['first restores a key that has changed', { hasPendingRecovery: async () => true }, undone, ['recover']],
    [
      'never offers a reset because of a time-out',
      { hasPendingRecovery: async () => true, checkIdentity: async () => noNetwork },
      undone,
      ['recover'],
    ],
    [
      'offers a reset when there is no backup',
      { hasPendingRecovery: async () => true, checkIdentity: async () => success('lost') },
      undone,
      ['reset'],
    ],
    [
      'asks for nothing when the new key is here already',
      { hasPendingRecovery: inTurn(true, false), checkIdentity: async () => success('ready') },
      ready,
      ['cleared'],
    ],
    [
      'shows why the profile cannot be read',
      { loadOnboarding: async () => failed(new StorageFailure()) },
      { phase: 'failed', errorKey: 'errors.storage' },
      [],
    ],
    [
      'is not ready while the onboarding is left unfinished',
      { loadOnboarding: async () => success('name'), openOnboarding: async () => false },
      undone,
      [],
    ],
  ])('%s', async (_, changes, state, expected) => {
    const { cubit, steps } = gate(changes)
    await cubit.run()
    expect([cubit.state, steps]).toEqual([state, expected])
  })

  it('runs all checks again after a recovery, and clears the pending recovery before the page closes', async () => {
    const { cubit, steps } = gate({
      hasPendingRecovery: inTurn(true, false),
      // Logs `closed` after awaiting `onRecovered`, so the order in the log proves that the
      // pending recovery is cleared first. Returning true then starts the second pass, which finds
      // nothing pending.
      openRecovery: async (action, onRecovered) => {
        steps.push(action)
        await onRecovered()
        steps.push('closed')
        return true
      },
    })
    await cubit.run()
    expect([cubit.state, steps]).toEqual([ready, ['recover', 'cleared', 'closed']])
  })

  it('opens only one recovery page, even if there are several reasons at the same time', async () => {
    let close = (_recovered: boolean) => {}
    const { cubit, steps, recoveryRequests } = gate({
      // Comes from the background registration, as the identity check itself says `ready`. That is
      // why the gate can be open while the recovery page is, too.
      registerIdentity: async () => failed(new CryptoKeyMismatchFailure()),
      openRecovery: (action) => {
        steps.push(action)
        return new Promise((resolve) => {
          close = resolve
        })
      },
    })
    await cubit.run()
    // The second reason for a recovery, which has to join the page that is already open.
    recoveryRequests.next()
    // Lets all waiting promise callbacks run first, so that a second page would be in the log by
    // now.
    await new Promise((resolve) => setTimeout(resolve))
    expect([cubit.state, steps]).toEqual([ready, ['recover']])
    close(false)
  })

  it('does nothing more once another account is on screen', async () => {
    let current = true
    const { cubit, steps } = gate({
      isCurrent: () => current,
      checkIdentity: async () => {
        // The account changes while the check is under way. Without the test of `isActive` after
        // that wait, `lost` would save the backup state and open a reset for an account that is no
        // longer on screen.
        current = false
        return success('lost')
      },
    })
    await cubit.run()
    expect([cubit.state, steps]).toEqual([{ phase: 'checking' }, []])
  })
})
