import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { showView } from '@/presentation/shared/testing/show_view'
import { EditFieldRequester } from './edit_field_requester'

/** Opens the page. Its calls of `judge` and `save` wait until the test answers them. */
function open() {
  const answers = new Map<string, (message: string) => void>()
  const savings: { text: string; answer: (isSaved: boolean | null) => void }[] = []
  const closed = showView(null).push<boolean>(() => (
    <EditFieldRequester
      pageTitle="Page"
      fieldTitle="User name"
      description="Between 3 and 20 letters"
      initialValue="sara"
      maxLength={20}
      minLength={3}
      validate={(text) => (text.startsWith('x') ? 'Not this one' : null)}
      judge={(text) => new Promise((answer) => answers.set(text, answer))}
      save={(text) => new Promise((answer) => savings.push({ text, answer }))}
    />
  ))
  return { closed, answers, savings }
}

const field = page.getByRole('textbox')
const save = page.getByRole('button', { name: 'Save' })

test('calls `judge` for a new text after a pause, and shows the comment only with that text', async () => {
  const { answers } = open()
  await expect.element(field).toHaveFocus()
  await userEvent.keyboard('h')
  await expect.poll(() => [...answers.keys()]).toEqual(['sarah'])
  await expect.element(page.getByRole('progressbar')).toBeVisible()
  // Another text of the same length.
  await userEvent.keyboard('{Backspace}b')
  await expect.element(page.getByRole('progressbar')).not.toBeInTheDocument()
  answers.get('sarah')?.('Free')
  await expect.poll(() => [...answers.keys()]).toEqual(['sarah', 'sarab'])
  await expect.element(page.getByText('Free')).not.toBeInTheDocument()
  answers.get('sarab')?.('Taken')
  await expect.element(page.getByText('Taken')).toBeVisible()
})

test('saves only a valid text, and closes when that has worked', async () => {
  const { closed, answers, savings } = open()
  await field.fill('x')
  await save.click()
  await expect.element(page.getByRole('alert')).toHaveTextContent('Not this one')
  expect(savings).toEqual([])

  await field.fill(' mina\nmo ')
  await save.click()
  await expect.element(save).toBeDisabled()
  // While the page saves, the field takes no text: that would be lost when the page closes.
  await field.click()
  await userEvent.keyboard('{End}re')
  SnackBarHelper.show('Not saved', { type: 'error' })
  savings[0]?.answer(false)
  await expect.element(save).toBeEnabled()
  // The page also calls `judge` for the new text. The error of the failed attempt has to stay until the next one all
  // the same.
  await expect.poll(() => answers.has('mina mo')).toBe(true)
  expect(SnackBarHelper.slot.current$.value?.message).toBe('Not saved')
  await save.click()
  expect(SnackBarHelper.slot.current$.value?.message).toBeUndefined()
  savings[1]?.answer(true)
  await expect.element(page.getByText('Operation completed successfully')).toBeVisible()
  expect(await closed).toBe(true)
  expect(savings.map(({ text }) => text)).toEqual(['mina mo', 'mina mo'])
})

test('also saves the original text again if a new one may have reached the service', async () => {
  const { savings } = open()
  await field.fill('mina')
  await save.click()
  savings[0]?.answer(null)
  await expect.element(save).toBeEnabled()
  await field.fill('sara')
  await save.click()
  expect(savings.map(({ text }) => text)).toEqual(['mina', 'sara'])
})

test('closes at once if there is nothing to save', async () => {
  const { closed, savings } = open()
  await field.fill('sara ')
  await save.click()
  expect(await closed).toBe(true)
  expect(savings).toEqual([])
})
