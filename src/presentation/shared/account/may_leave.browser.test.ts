import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import type { ReasonToStay } from '@/application/account/reasons_to_stay'
import { ServerFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import { Translate } from '@/core/texts/translate'
import { showView } from '@/presentation/shared/testing/show_view'
import { mayLeave } from './may_leave'

/** Asks for an account about which one subsystem has something to say. */
function ask(answer: Result<boolean>, isOpen = () => true) {
  const unsentResults: ReasonToStay = {
    holdsFor: async () => answer,
    title: 'workout.sync.unsent_title',
    message: 'workout.sync.logout_warning',
  }
  return mayLeave({
    userId: 'me',
    reasons: [unsentResults],
    isOpen,
    navigator: showView(null),
    translate: new Translate('en'),
  })
}

test.each([
  ['Log out', true],
  ['Cancel', false],
])('an account with unsent results leaves only when its user goes on: %s', async (button, leaves) => {
  const answer = ask(success(true))
  await expect.element(page.getByRole('dialog')).toHaveTextContent('Unsynced results')
  await page.getByRole('button', { name: button }).click()
  expect(await answer).toBe(leaves)
})

test('without unsent results nothing is asked', async () => {
  expect(await ask(success(false))).toBe(true)
})

test('an account about which nobody knows stays', async () => {
  expect(await ask(failed(new ServerFailure()))).toBe(false)
  await expect.element(page.getByRole('alert')).toBeVisible()
})

test('nothing is asked any more once the page is gone', async () => {
  expect(await ask(success(true), () => false)).toBe(false)
})
