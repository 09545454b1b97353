import { expect, it, vi } from 'vitest'
import { WindowTurn } from './window_turn'

it('makes the second window wait until it takes the turn, and then tells the first one', async () => {
  const name = crypto.randomUUID()
  const lost = { first: vi.fn(), second: vi.fn() }
  const first = new WindowTurn(lost.first, name)
  const second = new WindowTurn(lost.second, name)
  expect(await first.isGranted).toBe(true)
  expect(await second.isGranted).toBe(false)
  expect(lost.first).not.toHaveBeenCalled()
  await second.take()
  await expect.poll(() => lost.first.mock.calls.length).toBe(1)
  expect(lost.second).not.toHaveBeenCalled()
  expect(await new WindowTurn(() => {}, name).isGranted).toBe(false)
})

it('waits for a page that is just closing', async () => {
  const name = crypto.randomUUID()
  const page = document.body.appendChild(document.createElement('iframe'))
  await new Promise<void>((held) => {
    page.contentWindow?.navigator.locks.request(name, () => {
      held()
      return new Promise(() => {})
    })
  })
  const turn = new WindowTurn(() => {}, name)
  setTimeout(() => page.remove(), 1500)
  expect(await turn.isGranted).toBe(true)
})
