import type { ReactNode } from 'react'

/** The pages of this feature, for whoever opens them. */
export abstract class ExploreRouteBuilder {
  /** What the tab shows on which people look for coaches and athletes. */
  abstract buildExplore(accountId: string): ReactNode
}
