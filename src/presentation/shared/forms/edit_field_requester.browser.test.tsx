import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { showView } from '@/presentation/shared/testing/show_view'
import { EditFieldRequester, type EditFieldRequesterEvent } from './edit_field_requester'

function open(onSave: (text: string) => Promise<void> = async () => {}) {
  let handle: (event: EditFieldRequesterEvent) => Promise<void> = async () => {}
  const changed = vi.fn()
  const closed = showView(null).push<boolean>(() => (
    <EditFieldRequester
      pageTitle="Page"
      fieldTitle="User name"
      description="Between 3 and 20 letters"
      initialValue="sara"
      maxLength={20}
      minLength={3}
      awaitResponse
      validate={(text) => (text.startsWith('x') ? 'Not this one' : null)}
      bindEvents={(given) => {
        handle = given
      }}
      onValueChanged={changed}
      onSave={onSave}
    />
  ))
  return { closed, changed, tell: (event: EditFieldRequesterEvent) => handle(event) }
}

const field = page.getByRole('textbox')
const save = page.getByRole('button', { name: 'Save' })

test('asks about a new text after a pause and shows the answer only beside that text', async () => {
  const { changed, tell } = open()
  await expect.element(field).toHaveFocus()
  await userEvent.keyboard('h')
  await expect.poll(() => changed.mock.calls).toEqual([['sarah']])
  await expect.element(page.getByRole('progressbar')).toBeVisible()
  // The same length, but another text.
  await userEvent.keyboard('{Backspace}b')
  await expect.element(page.getByRole('progressbar')).not.toBeInTheDocument()
  await tell({ kind: 'response', message: 'Free', about: 'sarah' })
  await expect.poll(() => changed.mock.calls.length).toBe(2)
  await expect.element(page.getByText('Free')).not.toBeInTheDocument()
  await tell({ kind: 'response', message: 'Taken', about: 'sarab' })
  await expect.element(page.getByText('Taken')).toBeVisible()
})

test('saves a valid text once and closes only when it is told to', async () => {
  const onSave = vi.fn(() => new Promise<void>(() => {}))
  const { closed, tell } = open(onSave)
  await field.fill('x')
  await save.click()
  await expect.element(page.getByRole('alert')).toHaveTextContent('Not this one')
  expect(onSave).not.toHaveBeenCalled()

  await field.fill(' mina ')
  await save.click()
  await expect.element(save).toBeDisabled()
  expect(onSave.mock.calls).toEqual([['mina']])
  await tell({ kind: 'response', message: 'Please wait' })
  await expect.element(save).toBeEnabled()
  await tell({ kind: 'pop', message: 'Done' })
  expect(await closed).toBe(true)
})
