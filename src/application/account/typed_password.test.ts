import { expect, it } from 'vitest'
import { NetworkFailure, ValidationFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import { TypedPassword } from './typed_password'

it('tries the other digits only when a refused password is typed again', async () => {
  const password = new TypedPassword()
  const sent: string[] = []
  const typeWith = (answer: Result<void>) =>
    password.send('blue 7', async (text) => {
      sent.push(text)
      return answer
    })
  const refusal = failed(new ValidationFailure('errors.invalid_password'))
  for (const answer of [failed(new NetworkFailure()), refusal, refusal, success()]) await typeWith(answer)
  expect(sent).toEqual(['blue 7', 'blue 7', 'blue ۷', 'blue 7'])
})
