import { expect, it } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { ValidationFailure } from '@/core/errors/failure'
import { failed, success } from '@/core/errors/result'
import { HeldOperation } from '@/presentation/shared/testing/held_operation'
import { showView } from '@/presentation/shared/testing/show_view'
import { askForName } from './name_dialog'

it('can be neither changed nor cancelled while it saves, and takes another name after a refusal', async () => {
  const saving = new HeldOperation<string, string>()
  const answer = askForName(showView(null), {
    title: 'workout.movement.create_title',
    label: 'workout.movement.name',
    save: saving.call,
  })
  const [field, cancel] = [page.getByRole('textbox'), page.getByRole('button', { name: 'Cancel' })]
  await expect.element(field).toHaveFocus()
  await userEvent.keyboard('Squat{Enter}')
  await expect.element(cancel).toBeDisabled()
  await userEvent.keyboard('s')
  await saving.answer(failed(new ValidationFailure('workout.movement.duplicate')))
  await expect.element(field).toHaveFocus()
  await userEvent.keyboard(' 2{Enter}')
  await saving.answer(success('saved'))
  expect([saving.calls, await answer]).toEqual([['Squat', 'Squat 2'], 'saved'])
})
