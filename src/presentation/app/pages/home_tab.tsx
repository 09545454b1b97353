/*
 * Fills the home tab with a translated notice that its feature is still to come, and keeps no
 * state.
 */
import FitnessCenterRounded from '@mui/icons-material/FitnessCenterRounded'
import { useTranslate } from '@/core/texts/translate'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'

export function HomeTab() {
  const translate = useTranslate()
  return <AppFeedback icon={FitnessCenterRounded} title={translate.get('label.feature_coming_soon')} />
}
