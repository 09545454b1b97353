import ErrorOutlineRounded from '@mui/icons-material/ErrorOutlineRounded'
import { useTranslate } from '@/core/texts/translate'
import { AppFeedback } from './app_feedback'

/** Says what went wrong in place of content, and offers to try again. */
export function AppRetryFeedback({ message, onRetry }: { message?: string; onRetry: () => void }) {
  const translate = useTranslate()
  return (
    <AppFeedback
      icon={ErrorOutlineRounded}
      title={translate.get('label.problem_has_occurred')}
      message={message}
      action={onRetry}
      actionLabel={translate.get('label.try_again')}
    />
  )
}
