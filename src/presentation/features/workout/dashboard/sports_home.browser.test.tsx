/*
 * Checks that an open home page requests numbers again when the date changes. A real cubit runs on
 * a stub repository that notes the local day of each request, and a partly faked clock is moved
 * over midnight.
 */
import { NEVER } from 'rxjs'
import { afterEach, expect, it, vi } from 'vitest'
import { page } from 'vitest/browser'
import { success } from '@/core/errors/result'
import { localDay } from '@/core/json/calendar_day'
import { ServicesContext } from '@/platform/service_locator/use_service'
import { sampleServices } from '@/presentation/shared/testing/sample_services'
import { showView } from '@/presentation/shared/testing/show_view'
import { DashboardCubit } from './dashboard_cubit'
import { SportsHome } from './sports_home'

// Restores the clock even if the test fails, so that later tests do not run on the fake date.
afterEach(() => void vi.useRealTimers())

it('asks for the numbers of the new day if the home page stays open past midnight', async () => {
  // Month 2 is March, as months count from 0. `setTimeout` is not faked and keeps running in real
  // time.
  vi.useFakeTimers({
    now: new Date(2025, 2, 1, 23, 59, 30),
    toFake: ['Date', 'setInterval', 'clearInterval'],
  })
  const days: string[] = []
  const createCubit = () =>
    new DashboardCubit(
      { accountId: 'me', categoryId: 'c1', role: 'member' },
      {
        preload: async () => {},
        takePreloaded: () => null,
        getStored: async () => ({ snapshot: null, isOutdated: false }),
        refresh: async () => {
          const fetchedAtUtc = new Date()
          days.push(localDay(fetchedAtUtc))
          const counts = { activeAssignmentCount: 1, completedSessionCount: 2, executionCount: 3 }
          const today = { todaySessionCount: 1, todayCompletedCount: 0, todaySession: null }
          const statistics = { role: 'member', ...counts, ...today, pendingOrderCount: 0 } as const
          return success({ statistics, fetchedAtUtc, day: localDay(fetchedAtUtc) })
        },
        cancel: () => {},
        // No change is ever announced, so the second request cannot come from here.
        watchChanges: () => NEVER,
      },
    )
  showView(
    <ServicesContext value={sampleServices}>
      <SportsHome createCubit={createCubit} isActive>
        {() => 'home'}
      </SportsHome>
    </ServicesContext>,
  )
  await expect.element(page.getByText('home')).toBeVisible()
  expect(days).toEqual(['2025-03-01'])
  // Moves the clock from 23:59:30 to 00:00:30 on the next day.
  vi.advanceTimersByTime(60_000)
  await vi.waitFor(() => expect(days).toEqual(['2025-03-01', '2025-03-02']))
})
