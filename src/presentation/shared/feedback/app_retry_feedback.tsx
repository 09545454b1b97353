import ErrorOutlineRounded from '@mui/icons-material/ErrorOutlineRounded'
import type { SvgIcon } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { AppFeedback } from './app_feedback'
import { useRetryOnline } from './use_retry_online'

interface AppRetryFeedbackProps {
  icon?: typeof SvgIcon
  /** By default "A problem has occurred". */
  title?: string
  message?: string
  onRetry: () => void
}

/** Shown in place of content that could not be loaded. Tries again on a tap, and once the network is back. */
export function AppRetryFeedback({
  icon = ErrorOutlineRounded,
  title,
  message,
  onRetry,
}: AppRetryFeedbackProps) {
  const translate = useTranslate()
  useRetryOnline(onRetry)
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
