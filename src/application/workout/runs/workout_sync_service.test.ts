import { Subject } from 'rxjs'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { DefaultGuard } from '@/core/errors/default_guard'
import { NetworkFailure } from '@/core/errors/failure'
import { failed, success } from '@/core/errors/result'
import { UserAccount } from '@/domain/account/user_account'
import type { WorkoutRunRepository } from '@/domain/workout/runs/workout_run_repository'
import { WorkoutSyncService } from './workout_sync_service'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function start() {
  const users = new Subject<UserAccount | null>()
  const network = { isAvailable: true, onConnectivityChanged: new Subject<boolean>() }
  const situation = { isBroken: true, hasMore: true, currentUserId: 'me' as string | null }
  const passes: number[] = []
  let last = Date.now()
  const runs: Pick<WorkoutRunRepository, 'synchronize' | 'hasRetryableReports'> = {
    synchronize: async () => {
      passes.push((Date.now() - last) / 1000)
      last = Date.now()
      return situation.isBroken ? failed(new NetworkFailure()) : success()
    },
    hasRetryableReports: async () => success(situation.hasMore),
  }
  const accounts = {
    currentUserStream: users,
    get currentUserId() {
      return situation.currentUserId
    },
  }
  const guard = new DefaultGuard({ capture: () => {} })
  const service = new WorkoutSyncService({ accounts, network, runs, guard })
  service.start()
  return {
    service,
    users,
    network,
    situation,
    passes,
    wait: (s: number) => vi.advanceTimersByTimeAsync(1000 * s),
  }
}

it('tries again at growing intervals while it fails, and every 30 seconds while there are results to send', async () => {
  const { situation, passes, wait } = start()
  await wait(1000)
  expect(passes).toEqual([0, 10, 20, 40, 80, 160, 320, 320])
  situation.isBroken = false
  await wait(310)
  expect(passes.slice(-2)).toEqual([320, 30])
  situation.hasMore = false
  await wait(1000)
  expect(passes).toHaveLength(11)
})

it('starts again when the network returns or the account changes, and does nothing without network or account', async () => {
  const { service, users, network, situation, passes, wait } = start()
  await wait(35)
  network.isAvailable = false
  service.wake()
  await wait(1000)
  expect(passes).toEqual([0, 10, 20])
  network.isAvailable = true
  network.onConnectivityChanged.next(true)
  await wait(11)
  expect(passes.slice(-1)).toEqual([10])
  users.next(new UserAccount('other', '09120000000'))
  await wait(11)
  expect(passes.slice(-1)).toEqual([10])
  situation.currentUserId = null
  await wait(1000)
  expect(passes).toHaveLength(7)
})
