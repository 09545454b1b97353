import type { ReactNode } from 'react'

/** The views of this feature, for whoever shows them. */
export abstract class GuidanceRouteBuilder {
  /** Brings the code. */
  abstract preload(): Promise<void>
  /** The guide that points at what the pages can do, for the account on screen. Stands once, above them all. */
  abstract buildTour(): ReactNode
  /** All guides, to begin them anew. */
  abstract buildCenter(): ReactNode
}
