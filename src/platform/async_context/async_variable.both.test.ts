import { interval, Subject, take } from 'rxjs'
import { describe, expect, it } from 'vitest'
import { AsyncVariable } from './async_variable'

const account = new AsyncVariable<string>('account')
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

describe('AsyncVariable', () => {
  it('keeps the values of two interleaved tasks apart, through awaits, timers and streams', async () => {
    const seen: string[] = []
    const work = async (id: string, ms: number) => {
      for (let i = 0; i < 3; i++) {
        await pause(ms)
        await Promise.all([Promise.resolve(), crypto.subtle.digest('SHA-256', new Uint8Array(8))])
        seen.push(`${id}:${account.get()}`)
      }
      await new Promise<void>((done) => {
        interval(ms)
          .pipe(take(2))
          .subscribe({ next: () => seen.push(`${id}:${account.get()}`), complete: done })
      })
      return account.get()
    }
    expect(
      await Promise.all([account.run('a', () => work('a', 3)), account.run('b', () => work('b', 2))]),
    ).toEqual(['a', 'b'])
    expect(seen.filter((entry) => entry !== 'a:a' && entry !== 'b:b')).toEqual([])
    expect(account.get()).toBeUndefined()
  })

  it('gives a subscriber its own value, not the publisher’s', () => {
    const events = new Subject<void>()
    let seen: string | undefined
    account.run('listener', () => events.subscribe(() => (seen = account.get())))
    account.run('publisher', () => events.next())
    expect(seen).toBe('listener')
  })

  it('keeps the values of other variables if a task schedules itself again with a new value', async () => {
    const turn = new AsyncVariable<number>('turn')
    const seen = await new Promise<unknown[]>((resolve) => {
      const next = (count: number) =>
        turn.run(count, () =>
          setTimeout(() => {
            if (count < 5) next(count + 1)
            else resolve([account.get(), turn.get()])
          }),
        )
      account.run('a', () => next(1))
    })
    expect(seen).toEqual(['a', 5])
  })

  it('gives a wrapped callback the value of the code that has wrapped it', () => {
    const callback = account.run('a', () => AsyncVariable.wrap(() => account.get()))
    expect(callback()).toBe('a')
  })
})
