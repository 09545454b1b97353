import type { Result } from '@/core/errors/result'

/** Under which name the notification service reaches this installation for one account. */
export interface PushRegistration {
  readonly installationId: string
  readonly installationSecret: string
  readonly pushIdentifier: string
  readonly identifierType: 'Fid'
  readonly platform: 'Android'
  readonly appVersion: string
  /** Grows whenever the push identifier changes. */
  readonly revision: number
  readonly registrationVersion: string
  /** Grows with each new registration of the account. */
  readonly generation: number
  readonly revocationSecret: string
}

/** A registration that has to end. Its secret proves the right to it, also when the account's tokens are gone. */
export interface PushRevocation {
  readonly account: string
  readonly installationId: string
  readonly version: string
  readonly secret: string
}

/** What this installation has registered, and what it still has to revoke. */
export interface PushRegistry {
  /** The account's registration, a new one where there is none for this sign-in. */
  registration(accountId: string, pushIdentifier: string, sessionId: string | null): Promise<PushRegistration>
  /** Whether the service has not accepted it yet as it stands. */
  needsRegistration(accountId: string, registration: PushRegistration): Promise<boolean>
  /** The service has accepted it. */
  confirmed(accountId: string, registration: PushRegistration): Promise<void>
  /** Writes down that all registrations have to be revoked but those of these accounts. */
  keepOnly(accountIds: readonly string[]): Promise<void>
  /** Oldest first. */
  pending(): Promise<PushRevocation[]>
  /** The revocation of this version is done. */
  complete(version: string): Promise<void>
}

/** The notification service's record of devices. */
export interface PushDevices {
  /** For the account of the running context. */
  register(registration: PushRegistration): Promise<Result<void>>
  /** Succeeds also when the service refuses it for good: there is nothing left to do then. */
  revoke(revocation: PushRevocation): Promise<Result<void>>
}
