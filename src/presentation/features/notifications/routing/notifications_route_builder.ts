import type { ReactNode } from 'react'

/** Builds the pages of this feature for other features. */
export abstract class NotificationsRouteBuilder {
  abstract buildInbox(accountId: string): ReactNode
}
