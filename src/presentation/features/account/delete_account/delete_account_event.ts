export class DeleteAccountOtpRequested {}

export class DeleteAccountRequested {
  constructor(readonly code: string) {}
}

export type DeleteAccountEvent = DeleteAccountOtpRequested | DeleteAccountRequested
