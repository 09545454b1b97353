import type { ReactNode } from 'react'
import type { IdentityRecoveryAction } from '@/domain/keys/identity_recovery_action'

export interface IdentityRecoveryRoute {
  userId: string
  initialAction: IdentityRecoveryAction
  /** Runs after the key was restored or replaced; the page closes when it has ended. */
  onRecovered: () => Promise<unknown>
}

/** The pages of this feature, for whoever opens them. */
export abstract class SecurityRouteBuilder {
  abstract buildSettings(): ReactNode
  /** Answers whether there is a backup now. */
  abstract buildBackup(): ReactNode
  /** Answers whether two-step verification is on now. */
  abstract buildTwoFactor(isOn: boolean): ReactNode
  abstract buildSessions(userId: string): ReactNode
  /** Cannot be left by "back". Answers true when the account has its key again. */
  abstract buildIdentityRecovery(recovery: IdentityRecoveryRoute): ReactNode
}
