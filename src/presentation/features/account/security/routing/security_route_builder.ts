import type { ReactNode } from 'react'
import type { IdentityRecoveryAction } from '@/domain/keys/identity_recovery_action'

export interface IdentityRecoveryRoute {
  userId: string
  initialAction: IdentityRecoveryAction
  /** Called after the key was restored or replaced. The page closes when the returned promise resolves. */
  onRecovered: () => Promise<unknown>
}

/** Builds the security pages of an account. */
export abstract class SecurityRouteBuilder {
  abstract buildSettings(): ReactNode
  /** The page closes with true after it has created a backup, or changed the password of the existing one. */
  abstract buildBackup(): ReactNode
  /** The page closes with the new setting: true if two-step verification is on now. */
  abstract buildTwoFactor(isOn: boolean): ReactNode
  abstract buildSessions(userId: string): ReactNode
  /** "Back" does not close the page. It closes with true when the key was restored or replaced. */
  abstract buildIdentityRecovery(recovery: IdentityRecoveryRoute): ReactNode
}
