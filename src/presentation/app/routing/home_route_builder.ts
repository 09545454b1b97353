import type { ReactNode } from 'react'

export abstract class HomeRouteBuilder {
  /** The tabs of a signed-in account, and the tour through them. */
  abstract buildHome(userId: string): ReactNode
}
