import type { Result } from '@/core/errors/result'

/** Tells the notification service how to reach this installation for one account. */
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

/** A registration that has to be revoked. The secret authorises this even if the account's tokens are gone. */
export interface PushRevocation {
  readonly account: string
  readonly installationId: string
  readonly version: string
  readonly secret: string
}

/** Stores this installation's registrations, and those that still have to be revoked. */
export interface PushRegistry {
  /** Returns the account's registration. Creates a new one if there is none for this sign-in. */
  registration(accountId: string, pushIdentifier: string, sessionId: string | null): Promise<PushRegistration>
  /** Whether the service still has to accept the registration in its present form. */
  needsRegistration(accountId: string, registration: PushRegistration): Promise<boolean>
  /** Notes that the service has accepted the registration. */
  confirmed(accountId: string, registration: PushRegistration): Promise<void>
  /** Notes that the registrations of all accounts except these have to be revoked. */
  keepOnly(accountIds: readonly string[]): Promise<void>
  /** Returns what still has to be revoked, the oldest first. */
  pending(): Promise<PushRevocation[]>
  /** Notes that the registration of this version has been revoked. */
  complete(version: string): Promise<void>
}

/** Registers installations at the notification service. */
export interface PushDevices {
  /** Registers the installation for the account in the current `AccountContext`. */
  register(registration: PushRegistration): Promise<Result<void>>
  /** Also succeeds if the service refuses the revocation for good, because another attempt would not help. */
  revoke(revocation: PushRevocation): Promise<Result<void>>
}
