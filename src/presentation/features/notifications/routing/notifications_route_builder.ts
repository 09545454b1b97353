import type { ReactNode } from 'react'

/** The pages of this feature, for whoever opens them. */
export abstract class NotificationsRouteBuilder {
  abstract buildInbox(accountId: string): ReactNode
}
