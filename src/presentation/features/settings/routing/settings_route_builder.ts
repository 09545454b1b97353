import type { ReactNode } from 'react'

/** Builds the settings of the application, which are a tab of the home page. */
export abstract class SettingsRouteBuilder {
  abstract buildSettings(): ReactNode
}
