import ErrorOutlineRounded from '@mui/icons-material/ErrorOutlineRounded'
import type { SvgIcon } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { AppFeedback } from './app_feedback'

interface AppRetryFeedbackProps {
  icon?: typeof SvgIcon
  /** "A problem has occurred" by itself. */
  title?: string
  message?: string
  onRetry: () => void
}

/** Says what went wrong in place of content, and offers to try again. */
export function AppRetryFeedback({
  icon = ErrorOutlineRounded,
  title,
  message,
  onRetry,
}: AppRetryFeedbackProps) {
  const translate = useTranslate()
  return (
    <AppFeedback
      icon={icon}
      title={title ?? translate.get('label.problem_has_occurred')}
      message={message}
      action={onRetry}
      actionLabel={translate.get('label.try_again')}
    />
  )
}
