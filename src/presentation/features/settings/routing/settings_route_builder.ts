import type { ReactNode } from 'react'

/** The settings of the application, for the home page's tab. */
export abstract class SettingsRouteBuilder {
  abstract buildSettings(): ReactNode
}
