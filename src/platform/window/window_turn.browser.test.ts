import { expect, it } from 'vitest'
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

it('runs at once when no other window is open', async () => {
  const turn = new WindowTurn(crypto.randomUUID())
  expect(await turn.isTaken()).toBe(false)
  await turn.granted
})

it('learns of another window and gets its turn when that one closes', async () => {
  const name = crypto.randomUUID()
  const other = await openOtherWindow(name)
  const turn = new WindowTurn(name)
  expect(await turn.isTaken()).toBe(true)
  other.remove()
  await turn.granted
  expect(await turn.isTaken()).toBe(false)
})

it('does not take a page that is just closing for another window', async () => {
  const name = crypto.randomUUID()
  const before = await openOtherWindow(name)
  const turn = new WindowTurn(name)
  setTimeout(() => before.remove(), 200)
  expect(await turn.isTaken()).toBe(false)
})
