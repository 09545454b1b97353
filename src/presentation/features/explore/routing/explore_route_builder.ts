import type { ReactNode } from 'react'

/** Builds the pages of this feature for other features. */
export abstract class ExploreRouteBuilder {
  /** The content of the tab for finding coaches and athletes. */
  abstract buildExplore(accountId: string): ReactNode
}
