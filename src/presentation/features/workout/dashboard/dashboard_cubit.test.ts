import { Subject } from 'rxjs'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ForbiddenFailure, NetworkFailure } from '@/core/errors/failure'
import { failed, success } from '@/core/errors/result'
import { localDay } from '@/core/json/calendar_day'
import type { DashboardScope, DashboardSnapshot } from '@/domain/workout/dashboards/dashboard_snapshot'
import type { MemberStatistics } from '@/domain/workout/dashboards/dashboard_statistics'
import { HeldOperation } from '@/presentation/shared/testing/held_operation'
import { DashboardCubit } from './dashboard_cubit'

const now = new Date(2025, 2, 1, 0, 5)
const minutesAgo = (minutes: number) => new Date(now.getTime() - minutes * 60_000)

beforeEach(() => void vi.useFakeTimers({ now, toFake: ['Date'] }))
afterEach(() => void vi.useRealTimers())

const counts = { activeAssignmentCount: 1, completedSessionCount: 2, executionCount: 3 }
const statistics = (todaySessionCount: number): MemberStatistics => ({
  ...{ role: 'member', ...counts, todaySessionCount },
  ...{ todayCompletedCount: 0, pendingOrderCount: 0, todaySession: null },
})
const snapshot = (sessions: number, fetchedAtUtc = now): DashboardSnapshot => ({
  ...{ statistics: statistics(sessions), fetchedAtUtc, day: localDay(fetchedAtUtc) },
})

function home(stored: DashboardSnapshot | null = null, isOutdated = false) {
  const changes = new Subject<void>()
  const asked = new HeldOperation<DashboardScope, DashboardSnapshot>()
  const cancel = vi.fn()
  const cubit = new DashboardCubit(
    { accountId: 'me', categoryId: 'c1', role: 'member' },
    {
      preload: async () => {},
      takePreloaded: () => null,
      getStored: async () => ({ snapshot: stored, isOutdated }),
      refresh: asked.call,
      cancel,
      watchChanges: () => changes,
    },
  )
  return { cubit, asked, cancel, changes }
}

const settled = () => new Promise((resolve) => setTimeout(resolve))

it.each([
  ['of five minutes ago', snapshot(1, minutesAgo(4)), false, 'enough', true],
  ['of the day before', snapshot(1, minutesAgo(6)), false, 'stale', false],
  ['from the future', snapshot(1, minutesAgo(-1)), false, 'stale', true],
  ['that may have changed', snapshot(1), true, 'stale', true],
  ['that are not there', null, true, 'stale', false],
] as const)('refreshes only if needed: numbers %s', async (_, stored, isOutdated, expected, isOfToday) => {
  const { cubit, asked } = home(stored, isOutdated)
  cubit.setVisible(true)
  await settled()
  const isEnough = expected === 'enough'
  expect(asked.calls).toHaveLength(isEnough ? 0 : 1)
  expect(cubit.state).toMatchObject({
    ...{ statistics: stored?.statistics ?? null, isStale: !isEnough },
    activity: isEnough ? null : 'loading',
    isOfToday,
  })
})

it('asks only while the user can see the page, and uses only the latest answer', async () => {
  const { cubit, asked, cancel, changes } = home()
  changes.next()
  await cubit.refresh()
  expect(asked.calls).toHaveLength(0)

  cubit.setVisible(true)
  await settled()
  cubit.setVisible(false)
  expect(cancel).toHaveBeenCalledTimes(1)
  await asked.answer(success(snapshot(1)))
  expect(cubit.state.statistics).toBeNull()

  cubit.setVisible(true)
  await settled()
  changes.next()
  await settled()
  await asked.answer(success(snapshot(2)))
  expect(cubit.state.statistics).toBeNull()
  await asked.answer(success(snapshot(3)))
  expect(cubit.state).toMatchObject({ statistics: statistics(3), isStale: false, activity: null })
})

it('keeps its numbers without a network, and drops them without permission', async () => {
  const { cubit, asked } = home(snapshot(1), true)
  cubit.setVisible(true)
  await settled()
  await asked.answer(failed(new NetworkFailure()))
  expect(cubit.state).toMatchObject({ statistics: statistics(1), isStale: true, activity: null })
  void cubit.refresh()
  await settled()
  await asked.answer(failed(new ForbiddenFailure()))
  expect(cubit.state.statistics).toBeNull()
})
