import { anyText, object } from '@/core/json/json_reader'
import type { PasswordRecoveryChallenge } from '@/domain/account/password_recovery_challenge'

export const readPasswordRecoveryResponse = object<PasswordRecoveryChallenge>((field) => ({
  emailToken: field('emailToken', anyText, ''),
  maskedEmail: field('maskedEmail', anyText, ''),
}))
