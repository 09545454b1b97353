import { expect, it } from 'vitest'
import { AsyncVariable } from '@/platform/async_context/async_variable'
import { EventBus } from './event_bus'

class Received {
  constructor(readonly id: number) {}
}
class ReceivedSeen extends Received {}
class Sent {}

it('delivers an event after `publish` has returned, in order, to those who were listening when it was published', async () => {
  const bus = new EventBus<object>()
  const seen: string[] = []
  bus.publish(new Received(0))
  bus.on(Received).subscribe(({ id }) => seen.push(`first ${id}`))
  bus.on(ReceivedSeen).subscribe(({ id }) => seen.push(`seen ${id}`))
  bus.on(Received).subscribe(({ id }) => seen.push(`second ${id}`))
  bus.publish(new Received(1))
  bus.publish(new Sent())
  bus.publish(new ReceivedSeen(2))
  bus.on(Received).subscribe(({ id }) => seen.push(`late ${id}`))
  expect(seen).toEqual([])
  await Promise.resolve()
  await Promise.resolve()
  expect(seen).toEqual(['first 1', 'second 1', 'first 2', 'seen 2', 'second 2'])
})

it('runs listeners in their own asynchronous context, not in that of the publisher', async () => {
  const bus = new EventBus<object>()
  const account = new AsyncVariable<string>('account')
  const seen = new Promise((resolve) => {
    account.run('listener', () => bus.on(Sent).subscribe(() => resolve(account.get())))
  })
  account.run('publisher', () => bus.publish(new Sent()))
  expect(await seen).toBe('listener')
})
