import { afterEach, expect, it, vi } from 'vitest'
import { mirrorHistory } from './history_mirror'
import { AppNavigator } from './navigator'

const navigator = new AppNavigator()
const stop = mirrorHistory(navigator)
afterEach(stop)

const names = () => navigator.openRoutes.map(({ name }) => name).join(' ')
const depth = () => history.state?.depth
const goBack = async () => {
  const arrived = new Promise((resolve) => addEventListener('popstate', resolve, { once: true }))
  history.back()
  await arrived
}

it('adds no history entry after "back" until the user touches the page, or else the next "back" would leave the application', async () => {
  const form = navigator.open(() => null, { name: 'form' })
  form.addRefusal(() => {
    void navigator.push(() => null, { name: 'question', kind: 'dialog' })
    return true
  })
  const add = vi.spyOn(history, 'pushState')
  for (const left of ['form question', 'form', 'form question']) {
    await goBack()
    await vi.waitFor(() => expect([names(), depth()]).toEqual([left, 1]))
  }
  // Simulates that the user switches to another tab with the keyboard, which does not touch this page.
  dispatchEvent(new KeyboardEvent('keydown', { key: 'Control' }))
  expect(add).not.toHaveBeenCalled()

  dispatchEvent(new PointerEvent('pointerup'))
  expect(depth()).toBe(2)
  await goBack()
  expect(names()).toBe('form')
})
