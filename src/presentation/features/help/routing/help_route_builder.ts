import type { ReactNode } from 'react'
import type { ReportTarget } from '@/presentation/shared/help/report_target'

/** The ways to the operators, for whoever offers them. */
export abstract class HelpRouteBuilder {
  abstract buildHelp(accountId: string): ReactNode

  /** Nobody reports themselves: then nothing opens. */
  abstract openReport(accountId: string, target: ReportTarget): void
}
