import type { PhoneNumber } from '@/domain/account/phone_number'

export class ChangePhoneRequested {
  constructor(readonly newPhoneNumber: PhoneNumber) {}
}

export class ChangePhoneCurrentCodeSubmitted {
  constructor(
    readonly code: string,
    readonly currentPassword: string | null,
  ) {}
}

export class ChangePhoneNewCodeSubmitted {
  constructor(readonly code: string) {}
}

export type ChangePhoneEvent =
  ChangePhoneRequested | ChangePhoneCurrentCodeSubmitted | ChangePhoneNewCodeSubmitted
