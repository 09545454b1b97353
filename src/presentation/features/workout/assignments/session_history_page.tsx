import { useTranslate } from '@/core/texts/translate'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { SessionHistory, type SessionHistoryProps } from './session_history'

/** The history of an assigned program as a page of its own. */
export function SessionHistoryPage(history: SessionHistoryProps) {
  const translate = useTranslate()
  return (
    <AppScaffold title={translate.get('workout.assignment.session_history')} fixed>
      <SessionHistory {...history} />
    </AppScaffold>
  )
}
