import type { ReactNode } from 'react'

/** Builds the page where users change, delete or leave a signed-in account. */
export abstract class AccountManagementRouteBuilder {
  abstract buildManagement(userId: string): ReactNode
}
