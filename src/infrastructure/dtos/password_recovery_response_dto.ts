import { anyText, object } from '@/core/json/json_reader'
import type { PasswordRecoveryChallenge } from '@/domain/entities/password_recovery/password_recovery_challenge'

export const readPasswordRecoveryResponse = object<PasswordRecoveryChallenge>((field) => ({
  emailToken: field('emailToken', anyText, ''),
  maskedEmail: field('maskedEmail', anyText, ''),
}))
