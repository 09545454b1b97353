import FitnessCenterRounded from '@mui/icons-material/FitnessCenterRounded'
import { useTranslate } from '@/core/texts/translate'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'

/** Stands in for a page that is being built. */
export function ComingSoon() {
  const translate = useTranslate()
  return <AppFeedback icon={FitnessCenterRounded} title={translate.get('label.feature_coming_soon')} />
}

export function ComingSoonPage() {
  return (
    <AppScaffold title="">
      <ComingSoon />
    </AppScaffold>
  )
}
