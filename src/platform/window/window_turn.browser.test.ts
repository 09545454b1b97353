import { expect, it, vi } from 'vitest'
import { WindowTurn } from './window_turn'

/** Another window of the application, as far as the browser's locks are concerned. */
async function openOtherWindow(name: string): Promise<HTMLIFrameElement> {
  const frame = document.createElement('iframe')
  document.body.append(frame)
  await new Promise<void>((resolve) => {
    frame.contentWindow?.navigator.locks.request(name, () => {
      resolve()
      return new Promise(() => {})
    })
  })
  return frame
}

it('lets the second window wait until it is told to take over, and tells the first one', async () => {
  const name = crypto.randomUUID()
  const first = { lost: vi.fn() }
  expect(await new WindowTurn(first.lost, name).isGranted).toBe(true)
  const second = { lost: vi.fn() }
  const turn = new WindowTurn(second.lost, name)
  expect(await turn.isGranted).toBe(false)
  expect(first.lost).not.toHaveBeenCalled()
  await turn.take()
  await expect.poll(() => first.lost.mock.calls.length).toBe(1)
  expect(second.lost).not.toHaveBeenCalled()
})

it('does not take over by itself when the other window closes', async () => {
  const name = crypto.randomUUID()
  const other = await openOtherWindow(name)
  expect(await new WindowTurn(() => {}, name).isGranted).toBe(false)
  other.remove()
  expect(await new WindowTurn(() => {}, name).isGranted).toBe(true)
})

it('does not take a page that is just closing for another window', async () => {
  const name = crypto.randomUUID()
  const before = await openOtherWindow(name)
  const turn = new WindowTurn(() => {}, name)
  setTimeout(() => before.remove(), 200)
  expect(await turn.isGranted).toBe(true)
})
