import { useState } from 'react'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { FormActionBar } from '../forms/form_action_bar'
import { showView } from '../testing/show_view'

test('the second tap of a double tap does not press what the first one has brought', async () => {
  const pressed: string[] = []
  const Steps = () => {
    const [step, setStep] = useState('Check')
    const press = () => {
      pressed.push(step)
      setStep('Pay')
    }
    return <FormActionBar primaryLabel={step} onPrimary={press} showSecondary={false} />
  }
  showView(<Steps />)
  await page.getByRole('button', { name: 'Check' }).dblClick()
  expect(pressed).toEqual(['Check'])
  await page.getByRole('button', { name: 'Pay' }).click()
  expect(pressed).toEqual(['Check', 'Pay'])
})
