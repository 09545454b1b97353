import type { ReactNode } from 'react'
import type { ReportTarget } from '@/presentation/shared/help/report_target'

/** Builds the pages for support requests and reports, for other features. */
export abstract class HelpRouteBuilder {
  abstract buildHelp(accountId: string): ReactNode

  /** Opens the form for a report. Does nothing if the target is the user's own. */
  abstract openReport(accountId: string, target: ReportTarget): void
}
