import { useState } from 'react'
import { flushSync } from 'react-dom'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { fingerClick } from '../taps/test/finger_click'
import { useHasStayed } from './in_sight'
import { AppNavigator } from './navigator'
import { NavigatorView, useBackRefusal } from './navigator_view'
import { useMode } from './use_mode'

let navigator: AppNavigator
let root: Root

beforeEach(() => {
  navigator = new AppNavigator()
  root = createRoot(document.body.appendChild(document.createElement('div')))
  root.render(<NavigatorView navigator={navigator} home={<button type="button">home</button>} />)
})

afterEach(() => root.unmount())

const button = (name: string) => page.getByRole('button', { name })

test('the focus moves into a new page, and returns to where it was', async () => {
  await button('home').click()
  navigator.push(() => <button type="button">second</button>)
  await expect.element(button('second')).toBeVisible()
  expect(document.activeElement?.contains(button('second').element())).toBe(true)
  navigator.pop()
  await expect.element(button('home')).toHaveFocus()
})

test('a page is named by its heading, and gets the focus if the focused element disappears', async () => {
  const Sure = () => (
    <button type="button" onClick={() => navigator.pop()}>
      sure
    </button>
  )
  function Devices() {
    const [isThere, setIsThere] = useState(true)
    const remove = async () => {
      await navigator.push(() => <Sure />, { kind: 'dialog' })
      setIsThere(false)
    }
    return (
      <>
        <h1>Devices</h1>
        {isThere && (
          <button type="button" onClick={remove}>
            remove
          </button>
        )}
      </>
    )
  }
  navigator.push(() => <Devices />)
  const devices = page.getByRole('region', { name: 'Devices' })
  await expect.element(devices).toHaveFocus()
  await button('remove').click()
  await button('sure').click()
  await expect.element(devices).toHaveFocus()
})

test('a replaced page stays until the new one covers it, and closed pages are removed', async () => {
  const first = navigator.push<string>(() => <p>first</p>)
  await expect.element(page.getByText('first')).toBeVisible()
  navigator.replace(() => <button type="button">second</button>, {}, 'replaced')
  expect(navigator.routes).toHaveLength(2)
  expect(navigator.openRoutes).toHaveLength(1)
  expect(await first).toBe('replaced')
  await expect.poll(() => navigator.routes.length).toBe(1)
  navigator.back()
  expect(navigator.isCovered(null)).toBe(false)
  await button('home').click()
  await expect.poll(() => navigator.routes.length).toBe(0)
})

test('a view can tell after a wait whether its user has gone on to another page', async () => {
  let hasStayed = () => false
  const Asking = () => {
    hasStayed = useHasStayed()
    return <p>asking</p>
  }
  navigator.push(() => <Asking />)
  await expect.poll(() => hasStayed()).toBe(true)
  navigator.push(() => <p>a question</p>, { kind: 'dialog' })
  expect(hasStayed()).toBe(true)
  navigator.push(() => <p>elsewhere</p>)
  expect(hasStayed()).toBe(false)
  navigator.popToFirst()
  expect(hasStayed()).toBe(false)
})

test('a page can be used above a dialog, which appears again with its state afterwards', async () => {
  const answer = navigator.push<string>(() => <input aria-label="name" />, { kind: 'dialog' })
  const field = page.getByRole('textbox')
  await field.fill('Sara')
  navigator.push(() => <button type="button">above</button>)
  await button('above').click()
  await expect.element(field).not.toBeInTheDocument()
  navigator.pop()
  await expect.element(field).toHaveValue('Sara')
  navigator.pop('done')
  expect(await answer).toBe('done')
  await expect.poll(() => navigator.routes.length).toBe(0)
})

test('dialogs and sheets are named by their heading or, without one, by their text', async () => {
  const dialog = (name: string) => page.getByRole('dialog', { name, exact: true })
  navigator.push(() => [<p key="hint">hint</p>, <h2 key="title">Filters</h2>], { kind: 'sheet' })
  await expect.element(dialog('Filters')).toBeVisible()
  navigator.push(() => <p>deactivated</p>, { kind: 'dialog' })
  await expect.element(dialog('deactivated')).toBeVisible()
})

test('a mode with several steps handles each "back" until it has ended', async () => {
  function Steps() {
    const [step, setStep] = useState(2)
    useMode(step > 0, () => setStep(step - 1))
    return <p>step {step}</p>
  }
  navigator.push(() => <Steps />)
  for (const step of [2, 1]) {
    await expect.element(page.getByText(`step ${step}`)).toBeVisible()
    await expect.poll(() => navigator.routes.length).toBe(2)
    navigator.back()
  }
  await expect.element(page.getByText('step 0')).toBeVisible()
  navigator.back()
  await expect.poll(() => navigator.routes.length).toBe(0)
})

test('a dialog that is closed while a page covers it is removed', async () => {
  const dialog = navigator.open(() => <p>question</p>, { kind: 'dialog' })
  await expect.element(page.getByText('question')).toBeVisible()
  navigator.push(() => <p>page</p>)
  await expect.element(page.getByText('question')).not.toBeVisible()
  navigator.close(dialog)
  await expect.poll(() => navigator.routes.length).toBe(1)
})

test('a sheet with unsaved changes asks before it closes, in whichever way, and stays in its place', async () => {
  const ask = vi.fn()
  const Sheet = () => {
    useBackRefusal(true, ask)
    return <p style={{ height: 300, margin: 0 }}>changes</p>
  }
  navigator.push(() => <Sheet />, { kind: 'sheet' })
  const words = page.getByText('changes')
  const placeOf = () => words.element().getBoundingClientRect().top
  await expect.element(words).toBeVisible()
  const place = innerHeight - 300
  await expect.poll(placeOf).toBe(place)
  navigator.back()
  await page.elementLocator(document.body).click({ position: { x: 1, y: 1 } })
  expect(ask).toHaveBeenCalledTimes(2)

  const target = words.element()
  const touch = (type: string, clientY: number) => {
    const touches = [new Touch({ identifier: 1, target, clientX: 50, clientY })]
    target.dispatchEvent(
      new TouchEvent(type, { touches, changedTouches: touches, bubbles: true, cancelable: true }),
    )
  }
  touch('touchstart', place + 10)
  for (const way of [40, 120, 250]) touch('touchmove', place + way)
  expect(placeOf()).toBeGreaterThan(place + 100)
  touch('touchend', place + 250)
  expect(ask).toHaveBeenCalledTimes(3)
  await expect.poll(placeOf).toBe(place)
})

test.each(['dialog', 'sheet'] as const)(
  'a double tap opens a %s and does not close it again, but a tap beside it does',
  async (kind) => {
    await expect.element(button('home')).toBeVisible()
    button('home')
      .element()
      .addEventListener('click', () => void navigator.push(() => <p>question</p>, { kind }))
    await button('home').dblClick({ position: { x: 1, y: 1 } })
    await expect.element(page.getByText('question')).toBeVisible()
    expect(navigator.openRoutes).toHaveLength(1)
    await page.elementLocator(document.body).click({ position: { x: 400, y: 1 } })
    expect(navigator.openRoutes).toHaveLength(0)
  },
)

/** Taps whatever is at this place now, as a user does who has not seen the change yet. */
const tapBlindly = (clientX: number) => {
  const place = { clientX, clientY: 20 }
  const met = document.elementFromPoint(clientX, 20)
  met?.dispatchEvent(new PointerEvent('pointerup', { ...place, bubbles: true }))
  met?.dispatchEvent(fingerClick(place))
}

test('a second tap on the button that closes a dialog does not press the button under it', async () => {
  const pressed: string[] = []
  const place = (left: number) => ({ position: 'fixed', top: 0, left, width: 40, height: 40 }) as const
  const names = ['under it', 'beside it']
  navigator.push(() =>
    names.map((name, index) => (
      <button type="button" key={name} style={place(index * 60)} onClick={() => pressed.push(name)}>
        {name}
      </button>
    )),
  )
  await expect.element(button('beside it')).toBeVisible()
  // The last tap was some time ago, so the user does not expect the dialog.
  await new Promise((passed) => setTimeout(passed, 600))
  const close = () => navigator.pop()
  const done = (
    <button type="button" style={place(0)} onClick={close}>
      done
    </button>
  )
  flushSync(() => void navigator.push(() => done, { kind: 'dialog', standsAtOnce: true }))
  tapBlindly(20)
  expect(navigator.openRoutes).toHaveLength(2)
  await button('done').click()
  await expect.poll(() => navigator.routes.length).toBe(1)
  tapBlindly(20)
  tapBlindly(80)
  expect(pressed).toEqual(['beside it'])
  await button('under it').click()
  expect(pressed).toEqual(['beside it', 'under it'])
})
