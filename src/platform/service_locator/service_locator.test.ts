import { Subject } from 'rxjs'
import { expect, it } from 'vitest'
import { AsyncVariable } from '@/platform/async_context/async_variable'
import { ServiceLocator } from './service_locator'

it('creates a service outside of the asynchronous context of the code that asks for it first', () => {
  const account = new AsyncVariable<string>('account')
  const events = new Subject<void>()
  const seen: unknown[] = []
  class Listener {
    constructor() {
      events.subscribe(() => seen.push(account.get()))
    }
  }
  const services = new ServiceLocator()
  services.addClass(Listener)
  const first = account.run('a', () => services.get(Listener))
  expect(services.get(Listener)).toBe(first)
  events.next()
  expect(seen).toEqual([undefined])
})
