import { createRoot } from 'react-dom/client'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { cdp, page, userEvent } from 'vitest/browser'
import { AppThemeProvider } from '@/core/theme/app_theme_provider'
import { FloatingMessages } from './floating_messages'
import { SnackBarHelper } from './snack_bar_helper'
import { ToastHelper } from './toast_helper'

const messages = () =>
  page
    .getByRole('alert')
    .elements()
    .map((element) => element.textContent)

/** Waits without moving the clock of the test, as `expect.poll` does. */
async function untilShown(message: string) {
  while (messages()[0] !== message) await new Promise(requestAnimationFrame)
}

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  root.render(
    <AppThemeProvider mode="light" language="en">
      <FloatingMessages />
    </AppThemeProvider>,
  )
  return () => root.unmount()
})

afterEach(() => {
  SnackBarHelper.dismiss()
  ToastHelper.dismiss()
  vi.useRealTimers()
})

test('a new snack bar takes the place of the old one and has its own three seconds', async () => {
  SnackBarHelper.show('first')
  await untilShown('first')
  vi.advanceTimersByTime(2500)
  SnackBarHelper.show('second')
  await untilShown('second')
  vi.advanceTimersByTime(2900)
  await new Promise(requestAnimationFrame)
  expect(messages()).toEqual(['second'])
  await expect.poll(messages).toEqual([])
})

test('only its owner, or someone who speaks for all, takes a snack bar back', () => {
  const [chat, list] = [{}, {}]
  SnackBarHelper.show('of the chat', { owner: chat })
  SnackBarHelper.dismiss(list)
  expect(SnackBarHelper.slot.current$.value?.message).toBe('of the chat')
  SnackBarHelper.dismiss(chat)
  expect(SnackBarHelper.slot.current$.value).toBeNull()
  SnackBarHelper.show('of nobody')
  SnackBarHelper.dismiss(chat)
  expect(SnackBarHelper.slot.current$.value?.message).toBe('of nobody')
  SnackBarHelper.dismiss()
  expect(SnackBarHelper.slot.current$.value).toBeNull()
})

test('the card does what it was given, but not in its first moment; its close button only closes', async () => {
  const open = vi.fn()
  SnackBarHelper.show('New message', { onTap: open })
  await untilShown('New message')
  const { x, y } = page.getByRole('alert').element().getBoundingClientRect()
  expect(
    page
      .getByRole('alert')
      .element()
      .parentElement?.contains(document.elementFromPoint(x + 9, y + 9)),
  ).toBe(false)
  await page.getByRole('button', { name: 'New message' }).click()
  expect(open).toHaveBeenCalledOnce()
  await page.getByRole('button', { name: 'Close' }).click()
  await expect.poll(messages).toEqual([])
  expect(open).toHaveBeenCalledOnce()
})

test.each([
  ['a card that leads elsewhere stands below the bar of the page', { onTap: () => {} }, true],
  ['a report stands above the first field of a form, and lets taps through', {}, false],
])('%s', async (_, options, isBelow) => {
  SnackBarHelper.show('Fill this in', options)
  await untilShown('Fill this in')
  // It stands still, and takes taps.
  await page.getByRole('button', { name: 'Close' }).hover()
  const card = page.getByRole('alert').element().parentElement
  const { left = 0, top = 0 } = card?.getBoundingClientRect() ?? {}
  expect(top).toBe(isBelow ? 64 : 8)
  expect(card?.contains(document.elementFromPoint(left + 9, top + 9))).toBe(isBelow)
})

test.each(['paste', 'keyboard'])('what is cut from a text of the %s is told, in any field', async (way) => {
  const [source, field] = ['one two three', ''].map((value) => {
    const area = document.body.appendChild(document.createElement('textarea'))
    return Object.assign(area, { value })
  })
  if (!source || !field) return
  const session = cdp()
  field.maxLength = 8
  source.select()
  await userEvent.copy()
  field.focus()
  if (way === 'paste') await userEvent.paste()
  else await session.send('Input.insertText', { text: source.value })
  await expect.poll(() => messages().join()).toContain('“three”')
  expect(field.value).toBe('one two ')
  source.remove()
  field.remove()
})

test('a toast stands beside a snack bar and lets touches through', async () => {
  SnackBarHelper.show('snack bar')
  ToastHelper.show('old toast')
  ToastHelper.show('toast')
  await untilShown('snack bar')
  expect(messages()).toEqual(['snack bar', 'toast'])
  const { x, y, width, height } = page.getByText('toast').element().getBoundingClientRect()
  expect(document.elementFromPoint(x + width / 2, y + height / 2)?.textContent).not.toBe('toast')
})

test.each([
  { errors: [], valid: true, shown: undefined },
  { errors: [null, undefined], valid: true, shown: undefined },
  { errors: [null, 'No name', 'No price'], valid: false, shown: 'No name' },
  { errors: ['', 'No price'], valid: false, shown: undefined },
])('a form with the errors $errors', ({ errors, valid, shown }) => {
  expect(SnackBarHelper.validateForm(errors)).toBe(valid)
  expect(SnackBarHelper.slot.current$.value?.message).toBe(shown)
})

test('another attempt takes back what was wrong with the last one, but no advice', () => {
  const shown = () => SnackBarHelper.slot.current$.value?.message
  SnackBarHelper.show('Not saved', { type: 'error' })
  SnackBarHelper.validateForm([null])
  expect(shown()).toBeUndefined()
  SnackBarHelper.show('The end of your text was cut off', { type: 'warning' })
  SnackBarHelper.validateForm([null])
  expect(shown()).toBe('The end of your text was cut off')
})
