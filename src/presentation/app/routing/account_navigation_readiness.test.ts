/*
 * Checks what `wait` resolves with: true once the account on screen is ready, false for another
 * account or after a time-out. Each test begins with empty preferences and one account that is not
 * ready yet.
 */
import { describe, expect, it, vi } from 'vitest'
import { MemoryPreferences } from '@/platform/preferences/memory_preferences'
import { AccountNavigationReadiness } from './account_navigation_readiness'

describe('AccountNavigationReadiness', () => {
  const begin = (userId: string) => {
    const readiness = new AccountNavigationReadiness(new MemoryPreferences())
    readiness.begin(userId)
    return readiness
  }

  it('resolves with true when the account is ready, also for later calls', async () => {
    const readiness = begin('a')
    const waiting = readiness.wait('a')
    // Is ignored for the waiting call, because `b` is not on screen.
    readiness.startupReady('b')
    readiness.startupReady('a')
    // Beginning the same account again must not reset its readiness.
    readiness.begin('a')
    expect(await waiting).toBe(true)
    expect(await readiness.wait('a')).toBe(true)
  })

  it('resolves with false for another account, after a switch, and after 30 seconds', async () => {
    const readiness = begin('a')
    expect(await readiness.wait('b')).toBe(false)
    const switched = readiness.wait('a')
    readiness.begin('b')
    expect(await switched).toBe(false)

    // The fake clock has to be in place before `wait` creates its timer.
    vi.useFakeTimers()
    const late = readiness.wait('b')
    vi.advanceTimersByTime(30_000)
    vi.useRealTimers()
    expect(await late).toBe(false)
  })
})
