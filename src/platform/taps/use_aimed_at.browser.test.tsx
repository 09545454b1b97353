import { useState } from 'react'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { useAimedAt } from './use_aimed_at'

let root: Root
afterEach(() => root.unmount())

const pause = () => new Promise((passed) => setTimeout(passed, 700))

test('a button that has just changed its meaning ignores taps for a moment, but no keys', async () => {
  const pressed: string[] = []
  function Payment() {
    const [step, setStep] = useState('check')
    const go = () => {
      pressed.push(step)
      setStep('pay')
    }
    return (
      <button type="button" ref={useAimedAt(step)} onClick={go}>
        {step}
      </button>
    )
  }
  root = createRoot(document.body.appendChild(document.createElement('div')))
  root.render(<Payment />)
  const button = page.getByRole('button')
  await expect.element(button).toBeVisible()
  await pause()
  await button.dblClick()
  expect(pressed).toEqual(['check'])
  button.element().dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 0 }))
  expect(pressed).toEqual(['check', 'pay'])
  await pause()
  await button.click()
  expect(pressed).toEqual(['check', 'pay', 'pay'])
})
