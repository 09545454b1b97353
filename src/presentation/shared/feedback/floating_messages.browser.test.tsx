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

/** Unlike `expect.poll`, this does not advance the fake timers. */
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

test('shows a new snack bar in place of the old one, for its own three seconds', async () => {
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

test('dismisses a snack bar only for its owner, or when no owner is named', () => {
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

test('runs the action of a tapped snack bar, but not in its first moment; "Close" only closes it', async () => {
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
  ['shows a card with an action below the app bar', { onTap: () => {} }, true],
  ['shows other cards at the top, where they let taps through', {}, false],
])('%s', async (_, options, isBelow) => {
  SnackBarHelper.show('Fill this in', options)
  await untilShown('Fill this in')
  // Waits until the card has stopped moving and takes taps.
  await page.getByRole('button', { name: 'Close' }).hover()
  const card = page.getByRole('alert').element().parentElement
  const { left = 0, top = 0 } = card?.getBoundingClientRect() ?? {}
  expect(top).toBe(isBelow ? 64 : 8)
  expect(card?.contains(document.elementFromPoint(left + 9, top + 9))).toBe(isBelow)
})

test.each(['paste', 'keyboard'])('shows the words that any full field has cut off: %s', async (way) => {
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

test('shows a toast together with a snack bar, and lets taps through the toast', async () => {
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
])('validates a form with the errors $errors', ({ errors, valid, shown }) => {
  expect(SnackBarHelper.validateForm(errors)).toBe(valid)
  expect(SnackBarHelper.slot.current$.value?.message).toBe(shown)
})

test('removes the last error, but not a warning, when a form is validated again', () => {
  const shown = () => SnackBarHelper.slot.current$.value?.message
  SnackBarHelper.show('Not saved', { type: 'error' })
  SnackBarHelper.validateForm([null])
  expect(shown()).toBeUndefined()
  SnackBarHelper.show('The end of your text was cut off', { type: 'warning' })
  SnackBarHelper.validateForm([null])
  expect(shown()).toBe('The end of your text was cut off')
})
