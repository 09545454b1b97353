export class LoadSecuritySettingsEvent {}

/** Asks the service whether there is a key backup. */
export class VerifyE2EEBackupStatusEvent {}

export class CreateE2EEBackupEvent {
  constructor(readonly password: string) {}
}

export class ChangeE2EEBackupKeyEvent {
  constructor(
    readonly password: string,
    /** Also gives the account a new key. */
    readonly rotateKey: boolean,
  ) {}
}

/** What another page has found out about the key backup. */
export class UpdateE2EEBackupStatusEvent {
  constructor(readonly hasBackup: boolean) {}
}

export class Enable2FAEvent {
  constructor(
    readonly password: string,
    readonly email: string,
  ) {}
}

export class Disable2FAEvent {
  constructor(readonly currentPassword: string) {}
}

/** What another page has done to two-step verification. */
export class Update2FAStatusEvent {
  constructor(readonly isEnabled: boolean) {}
}

export type SecurityEvent =
  | LoadSecuritySettingsEvent
  | VerifyE2EEBackupStatusEvent
  | CreateE2EEBackupEvent
  | ChangeE2EEBackupKeyEvent
  | UpdateE2EEBackupStatusEvent
  | Enable2FAEvent
  | Disable2FAEvent
  | Update2FAStatusEvent
