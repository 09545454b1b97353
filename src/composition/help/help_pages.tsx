/*
 * Builds the help pages and hands the form and history pages a function that creates their cubit,
 * so that they need not know the service lookup. The help page itself gets callbacks that push
 * those pages on the navigator, while the report page is returned directly for the caller to show.
 */
import type { ReactNode } from 'react'
import { AppNavigator } from '@/platform/navigation/navigator'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { ReportPage, SupportPage } from '@/presentation/features/help/help_form_page'
import { HelpHistoryPage } from '@/presentation/features/help/help_history_page'
import { HelpPage } from '@/presentation/features/help/help_page'
import type { ReportTarget } from '@/presentation/shared/help/report_target'
import { createHelpFormCubit, createHelpHistoryCubit } from './help_holders'

export function buildHelp(get: Lookup, accountId: string): ReactNode {
  // Takes a builder, not a finished element, and drops the result of `push`, so nothing here waits
  // for the opened page.
  const open = (build: () => ReactNode) => void get(AppNavigator).push(build)
  return (
    <HelpPage
      openSupport={() => open(() => <SupportPage createCubit={() => createHelpFormCubit(get, accountId)} />)}
      openHistory={(kind) =>
        open(() => <HelpHistoryPage createCubit={() => createHelpHistoryCubit(get, accountId, kind)} />)
      }
    />
  )
}

/**
 * Uses the same form cubit as the support page; `target` goes to the page alone.
 */
export function buildReport(get: Lookup, accountId: string, target: ReportTarget): ReactNode {
  return <ReportPage target={target} createCubit={() => createHelpFormCubit(get, accountId)} />
}
