import type { ReactNode } from 'react'

/** Builds the views of this feature for other features. */
export abstract class GuidanceRouteBuilder {
  /** Loads the code of the views. */
  abstract preload(): Promise<void>
  /**
   * The guided tour, which explains the main controls of some pages to the account on screen. It is rendered once,
   * above the pages.
   */
  abstract buildTour(): ReactNode
  /** The page on which users can repeat any guide. */
  abstract buildCenter(): ReactNode
}
