import type { ReactNode } from 'react'

/** The pages of this feature, for whoever opens them. */
export abstract class SecurityRouteBuilder {
  abstract buildSettings(): ReactNode
  /** Answers whether there is a backup now. */
  abstract buildBackup(): ReactNode
  /** Answers whether two-step verification is on now. */
  abstract buildTwoFactor(isOn: boolean): ReactNode
  abstract buildSessions(userId: string): ReactNode
}
