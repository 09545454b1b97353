import type { PhoneNumber } from '@/domain/account/phone_number'

/** For the first code and for every other one. */
export class InitiatePasswordRecoveryEvent {
  constructor(readonly phoneNumber: PhoneNumber) {}
}

export class ValidateRecoverySmsCodeEvent {
  constructor(readonly code: string) {}
}

export class ResetPasswordEvent {
  constructor(
    /** From the e-mail. */
    readonly code: string,
    readonly newPassword: string,
  ) {}
}

export class ResetPasswordRecoveryEvent {}

export type PasswordRecoveryEvent =
  | InitiatePasswordRecoveryEvent
  | ValidateRecoverySmsCodeEvent
  | ResetPasswordEvent
  | ResetPasswordRecoveryEvent
