import { describe, expect, it, vi } from 'vitest'
import { AccountNavigationReadiness } from './account_navigation_readiness'

describe('AccountNavigationReadiness', () => {
  const ready = () => {
    const readiness = new AccountNavigationReadiness()
    readiness.begin('a')
    readiness.routesReady('a')
    return readiness
  }

  it('answers true when both are ready for the account, and keeps that', async () => {
    const readiness = ready()
    const waiting = readiness.wait('a')
    readiness.startupReady('b')
    readiness.startupReady('a')
    readiness.begin('a')
    expect(await waiting).toBe(true)
    expect(await readiness.wait('a')).toBe(true)
  })

  it('answers false for another account, after a switch, after the end and after 30 seconds', async () => {
    const readiness = ready()
    expect(await readiness.wait('b')).toBe(false)
    const switched = readiness.wait('a')
    readiness.begin('b')
    expect(await switched).toBe(false)

    vi.useFakeTimers()
    const late = readiness.wait('b')
    vi.advanceTimersByTime(30_000)
    vi.useRealTimers()
    expect(await late).toBe(false)

    const ended = readiness.wait('b')
    readiness.dispose()
    expect(await ended).toBe(false)
    expect(await readiness.wait('b')).toBe(false)
  })
})
