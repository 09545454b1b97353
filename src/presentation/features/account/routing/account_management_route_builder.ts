import type { ReactNode } from 'react'

/** The page from which a user changes or ends a signed-in account. */
export abstract class AccountManagementRouteBuilder {
  abstract buildManagement(userId: string): ReactNode
}
