import { expect, it } from 'vitest'
import { ValidationFailure } from '@/core/errors/failure'
import { failed, success } from '@/core/errors/result'
import type { TextKey } from '@/core/texts/text_table'
import { Disable2FAUseCase } from './disable_2fa_use_case'

it.each<{ failure: TextKey; isOff: boolean }>([
  { failure: 'errors.2fa_not_enabled', isOff: true },
  { failure: 'errors.current_password_invalid', isOff: false },
])('two-step verification is off after $failure: $isOff', async ({ failure, isOff }) => {
  const refused = failed(new ValidationFailure(failure))
  const useCase = new Disable2FAUseCase({ disable2FA: async () => refused })
  expect(await useCase.call('me', { currentPassword: 'secret' })).toEqual(isOff ? success() : refused)
})
