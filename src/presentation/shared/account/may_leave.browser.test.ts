/*
 * Checks `mayLeave` in a real browser against the ways a reason can turn out: it holds, it does
 * not, its check fails, or the page is gone by then. The helper `ask` fixes the result of the
 * check, and the tests look at the returned boolean and at the dialog or alert on the page.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import type { ReasonToStay } from '@/application/account/reasons_to_stay'
import { ServerFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import { Translate } from '@/core/texts/translate'
import { showView } from '@/presentation/shared/testing/show_view'
import { mayLeave } from './may_leave'

/** Calls `mayLeave` with a single reason to stay. `answer` is the result of its check. */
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
])('asks before an account with unsent results is signed out: %s', async (button, leaves) => {
  // Not awaited yet: the promise settles only after a button of the dialog is pressed.
  const answer = ask(success(true))
  await expect.element(page.getByRole('dialog')).toHaveTextContent('Unsynced results')
  await page.getByRole('button', { name: button }).click()
  expect(await answer).toBe(leaves)
})

test('does not ask if there are no unsent results', async () => {
  // Nobody presses a button here, so an unexpected dialog would leave the promise pending and fail
  // the test.
  expect(await ask(success(false))).toBe(true)
})

test('refuses if it cannot find out whether there are unsent results', async () => {
  expect(await ask(failed(new ServerFailure()))).toBe(false)
  await expect.element(page.getByRole('alert')).toBeVisible()
})

test('does not ask once the page is closed', async () => {
  // The reason holds, yet the closed page decides first, so the result is false without a dialog.
  expect(await ask(success(true), () => false)).toBe(false)
})
