import type { ReactNode } from 'react'
import type { PhoneNumber } from '@/domain/account/phone_number'

/** Builds the pages for signing in and for password recovery. */
export abstract class AccountRouteBuilder {
  /** The page for signing up and in. It is shown while nobody is signed in, and to add another account. */
  abstract buildVerification(): ReactNode
  /** Loads the scripts of the sign-in page in advance. Rejects if that is not possible, for example offline. */
  abstract preload(): Promise<void>
  abstract buildPasswordRecovery(phoneNumber: PhoneNumber | null): ReactNode
}
