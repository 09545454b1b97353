import type { ReactNode } from 'react'
import type { PhoneNumber } from '@/domain/entities/verification/phone_number'
import type { AppNavigator } from '@/platform/navigation/navigator'

/** The pages of this feature, for whoever opens them. */
export abstract class AccountRouteBuilder {
  /** Signing up and in: the home page while nobody is signed in, and the way to add an account. */
  abstract buildVerification(): ReactNode
  abstract buildPasswordRecovery(phoneNumber: PhoneNumber | null): ReactNode
  /** Answers the account's new number, or nothing when it stays as it was. */
  abstract buildChangePhone(currentMobile: string, userId: string): ReactNode
  /** Answers whether the account was deleted. */
  abstract showDeleteAccount(navigator: AppNavigator, userId: string): Promise<boolean>
}
