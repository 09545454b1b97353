import { anyText, object } from '@/core/json/json_reader'

export interface PasswordRecoveryResponseDto {
  emailToken: string
  /** The address to which the second code went, with most of its characters hidden. */
  maskedEmail: string
}

export const readPasswordRecoveryResponse = object<PasswordRecoveryResponseDto>((field) => ({
  emailToken: field('emailToken', anyText, ''),
  maskedEmail: field('maskedEmail', anyText, ''),
}))
