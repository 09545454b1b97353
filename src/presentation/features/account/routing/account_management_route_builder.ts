import type { ReactNode } from 'react'

/** The pages that change or end a signed-in account. */
export abstract class AccountManagementRouteBuilder {
  abstract buildManagement(userId: string): ReactNode
}
