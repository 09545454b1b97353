import { useTranslate } from '@/core/texts/translate'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { ProfileRefreshScope } from '@/presentation/shared/profile/refresh/profile_refresh_scope'
import { SessionHistory, type SessionHistoryProps } from './session_history'

/** The history of an assigned program as a page of its own. */
export function SessionHistoryPage(history: SessionHistoryProps) {
  const translate = useTranslate()
  return (
    <ProfileRefreshScope>
      <AppScaffold title={translate.get('workout.assignment.session_history')} fixed>
        <SessionHistory {...history} />
      </AppScaffold>
    </ProfileRefreshScope>
  )
}
