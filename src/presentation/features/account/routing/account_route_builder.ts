import type { ReactNode } from 'react'
import type { PhoneNumber } from '@/domain/account/phone_number'

/** The pages that lead into an account, for whoever opens them. */
export abstract class AccountRouteBuilder {
  /** Signing up and in: the home page while nobody is signed in, and the way to add an account. */
  abstract buildVerification(): ReactNode
  /** Has the code of those pages ready. Fails while it cannot be had. */
  abstract preload(): Promise<void>
  abstract buildPasswordRecovery(phoneNumber: PhoneNumber | null): ReactNode
}
