import type { ReactNode } from 'react'

/** Builds the view of this feature that the home page shows. */
export abstract class ExploreRouteBuilder {
  /** The content of the tab for finding coaches and athletes. */
  abstract buildExplore(accountId: string): ReactNode
}
