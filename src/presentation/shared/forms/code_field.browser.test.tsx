import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { cdp, page, userEvent } from 'vitest/browser'
import { showView } from '@/presentation/shared/testing/show_view'
import { CodeField } from './code_field'

const field = page.getByRole('textbox')

interface OwnerProps {
  initial: string
  onCompleted: (code: string) => void
}

function Owner({ initial, onCompleted }: OwnerProps) {
  const [code, setCode] = useState(initial)
  return <CodeField autoFocus value={code} onChanged={setCode} onCompleted={onCompleted} />
}

function show(initial = '') {
  const completed = vi.fn()
  showView(<Owner initial={initial} onCompleted={completed} />)
  return completed
}

test('reports a typed code as soon as its last digit is there, even if some digits are Persian or Arabic', async () => {
  const completed = show()
  await expect.element(field).toHaveFocus()
  await userEvent.keyboard('۱۲٣-45')
  await expect.element(field).toHaveValue('12345')
  expect(completed).not.toHaveBeenCalled()
  await userEvent.keyboard('6')
  expect(completed.mock.calls).toEqual([['123456']])
  await expect.element(field).not.toHaveFocus()
})

test('fills all boxes with a code that arrives at once, even over an old one', async () => {
  const completed = show('111111')
  await expect.element(field).toHaveFocus()
  document.execCommand('insertText', false, 'Code: 654321')
  await expect.element(field).toHaveValue('654321')
  expect(completed).toHaveBeenCalledWith('654321')
})

test('a code whose digits an input method composes is complete once', async () => {
  const completed = show('12345')
  await expect.element(field).toHaveFocus()
  await cdp().send('Input.imeSetComposition', { text: '6', selectionStart: 1, selectionEnd: 1 })
  await expect.element(field).not.toHaveFocus()
  expect(completed.mock.calls).toEqual([['123456']])
})

test('deletes box by box, even without key events', async () => {
  show('123')
  await expect.element(field).toHaveFocus()
  document.execCommand('delete')
  document.execCommand('delete')
  await expect.element(field).toHaveValue('1')
})

test('replaces the digit of a tapped box, and then that of the next one', async () => {
  const completed = show('123456')
  await expect.element(field).toHaveFocus()
  const { width, height } = field.element().getBoundingClientRect()
  await field.click({ position: { x: width * 0.4, y: height / 2 } })
  await userEvent.keyboard('90')
  await expect.element(field).toHaveValue('129056')
  expect(completed).not.toHaveBeenCalled()
  await userEvent.keyboard('{ArrowLeft}{Backspace}7')
  await expect.element(field).toHaveValue('129756')
})
