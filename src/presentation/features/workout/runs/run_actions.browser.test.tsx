import { useState } from 'react'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { showView } from '@/presentation/shared/testing/show_view'
import { RunActions } from './run_actions'

function Stages() {
  const [done, setDone] = useState(0)
  return (
    <>
      <p>{done} done</p>
      <RunActions
        label="workout.guided.done"
        subject={String(done)}
        onAction={() => setDone(done + 1)}
        isBusy={false}
      />
    </>
  )
}

test('a finger that taps twice confirms one stage', async () => {
  showView(<Stages />)
  const button = page.getByRole('button', { name: 'Done' })
  await expect.element(button).toBeVisible()
  const tapTwice = () => {
    const element = button.element()
    if (!(element instanceof HTMLElement)) return
    element.click()
    element.click()
  }
  tapTwice()
  await expect.element(page.getByText('1 done')).toBeVisible()
  await expect.element(button).toHaveAttribute('aria-disabled', 'false')
  tapTwice()
  await expect.element(page.getByText('2 done')).toBeVisible()
})
