import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { RecoverOrResetIdentityParams } from '@/application/keys/recover_or_reset_identity_use_case'
import { CryptoKeyMismatchFailure } from '@/core/errors/failure'
import { failed, success } from '@/core/errors/result'
import type { IdentityRecoveryAction } from '@/domain/keys/identity_recovery_action'
import { HeldOperation } from '@/presentation/shared/testing/held_operation'
import { showView } from '@/presentation/shared/testing/show_view'
import { IdentityRecoveryPage } from './identity_recovery_page'

function open(initialAction: IdentityRecoveryAction) {
  const navigator = showView(null)
  const useCase = new HeldOperation<RecoverOrResetIdentityParams, void>()
  const onRecovered = vi.fn(async () => {})
  const answer = navigator.push<boolean>(() => (
    <IdentityRecoveryPage
      mobileNumber="+989120000001"
      initialAction={initialAction}
      recoverOrReset={useCase.call}
      onRecovered={onRecovered}
      exits={null}
    />
  ))
  return { navigator, useCase, onRecovered, answer }
}

const button = (name: string) => page.getByRole('button', { name, exact: true })
const loss = page.getByRole('checkbox')

test('keeps the page and the typed password if it is wrong, and closes the page after the right one', async () => {
  const { navigator, useCase, onRecovered, answer } = open('recover')
  const password = page.getByRole('textbox', { name: 'Key backup password' })
  await password.fill('   ')
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByText('Password is required')).toBeVisible()

  await password.fill(' blue horse ')
  await userEvent.keyboard('{Enter}{Enter}')
  await expect.element(password).toBeDisabled()
  expect(useCase.calls).toEqual([{ action: 'recover', password: 'blue horse', lossConfirmed: false }])
  await useCase.answer(failed(new CryptoKeyMismatchFailure()))
  await expect.element(page.getByText('The backup password is not correct')).toBeVisible()
  await expect.element(password).toHaveValue(' blue horse ')
  expect(navigator.back()).toBe(false)

  await button('Recover').last().click()
  await useCase.answer(success())
  expect(await answer).toBe(true)
  expect(onRecovered).toHaveBeenCalledOnce()
})

test('replaces a key only after two confirmations, and forgets the first one if the user switches to "Recover"', async () => {
  const { useCase } = open('reset')
  const password = page.getByRole('textbox', { name: 'New backup password' })
  const reset = button('Reset and generate new key')
  // A password that would be refused is reported before the user has to accept the loss of the old key.
  await password.fill('green')
  await reset.click()
  await expect.element(page.getByText('at least 8 characters')).toBeVisible()
  await password.fill('green horse 8')
  await reset.click()
  await expect.element(page.getByText('you must acknowledge the loss')).toBeVisible()

  await loss.click()
  await reset.click()
  await button('Cancel').click()
  await expect.element(password).toHaveValue('green horse 8')
  await expect.element(loss).toBeChecked()
  expect(useCase.calls).toEqual([])

  await button('Recover').first().click()
  await expect.element(page.getByText('No backup is registered')).toBeVisible()
  await button('Reset key').click()
  await expect.element(password).toHaveValue('')
  await expect.element(loss).not.toBeChecked()

  await password.fill('green horse 8')
  await loss.click()
  await reset.click()
  await page.getByRole('dialog').getByRole('button', { name: 'Reset and generate new key' }).click()
  await expect.element(reset).toBeDisabled()
  expect(useCase.calls).toEqual([{ action: 'reset', password: 'green horse 8', lossConfirmed: true }])
})
