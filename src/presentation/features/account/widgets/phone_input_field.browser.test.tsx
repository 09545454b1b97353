import { useState } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { showView } from '@/presentation/shared/testing/show_view'
import { PhoneInputField } from './phone_input_field'

function Owner() {
  const [number, setNumber] = useState('')
  return (
    <>
      <PhoneInputField dialCode="+98" value={number} onChanged={setNumber} />
      <output>{number}</output>
    </>
  )
}

test('accepts a pasted number with its dial code, and a correction in the middle', async () => {
  showView(<Owner />)
  const field = page.getByRole('textbox')
  await field.click()
  document.execCommand('insertText', false, '+98 912-345-6789')
  await expect.element(field).toHaveValue('912 345 6789')
  await userEvent.keyboard('{ArrowLeft>5}{Backspace}')
  await userEvent.keyboard('۰')
  await expect.element(field).toHaveValue('912 340 6789')
  await expect.element(page.getByRole('status')).toHaveTextContent('9123406789')
})
