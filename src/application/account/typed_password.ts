import type { Result } from '@/core/errors/result'
import { inOtherDigits } from '@/core/formats/other_digits'
import type { TextKey } from '@/core/texts/text_table'

const refusals: readonly TextKey[] = ['errors.invalid_password', 'errors.current_password_invalid']

/**
 * Sends a two-step password that the user types. If it was set with Persian digits, the service refuses it with Latin
 * ones, and vice versa, but users cannot see the difference in a hidden password. The service also counts the tries. So
 * the other digits are only tried when the user types a refused password again.
 */
export class TypedPassword {
  private refused: string | null = null

  async send<T>(typed: string, send: (password: string) => Promise<Result<T>>): Promise<Result<T>> {
    const password = typed === this.refused ? inOtherDigits(typed) : typed
    const answer = await send(password)
    if (!answer.ok && refusals.includes(answer.failure.messageKey)) this.refused = password
    return answer
  }
}
