import type { PhoneNumber } from '@/domain/account/phone_number'

export class LoadVerificationCountriesEvent {}

/** Goes on at a code that was sent before the application was closed. */
export class ResumeVerificationEvent {}

/** For the first code and for every other one. */
export class RequestVerificationCodeEvent {
  constructor(readonly phoneNumber: PhoneNumber) {}
}

export class VerifyCodeEvent {
  constructor(
    readonly phoneNumber: PhoneNumber,
    readonly code: string,
  ) {}
}

export class VerifyTwoFactorAuthEvent {
  constructor(
    readonly twoFactorAuthToken: string,
    readonly password: string,
  ) {}
}

export class ResetVerificationEvent {}

export type VerificationEvent =
  | LoadVerificationCountriesEvent
  | ResumeVerificationEvent
  | RequestVerificationCodeEvent
  | VerifyCodeEvent
  | VerifyTwoFactorAuthEvent
  | ResetVerificationEvent
