import CloudOffRounded from '@mui/icons-material/CloudOffRounded'
import WifiOffRounded from '@mui/icons-material/WifiOffRounded'
import { Box, Typography } from '@mui/material'
import { type Failure, NetworkFailure } from '@/core/errors/failure'
import { useTranslate } from '@/core/texts/translate'
import { AppRetryFeedback } from '@/presentation/shared/feedback/app_retry_feedback'
import { RetryButton } from '@/presentation/shared/feedback/retry_button'

interface LibraryFailureProps {
  failure: Failure
  onRetry: () => void
  /** Takes little space, because movements are shown below. */
  isCompact: boolean
}

/** Tells why the categories or movements could not be loaded, with a button to try again. */
export function LibraryFailure({ failure, onRetry, isCompact }: LibraryFailureProps) {
  const translate = useTranslate()
  const Icon = failure instanceof NetworkFailure ? WifiOffRounded : CloudOffRounded
  const text = translate.explain(failure)
  if (!isCompact) return <AppRetryFeedback icon={Icon} title={text} onRetry={onRetry} />
  return (
    <Box
      role="status"
      sx={({ roles }) => ({
        display: 'flex',
        alignItems: 'center',
        gap: '12px',
        padding: '8px 12px',
        borderRadius: '12px',
        backgroundColor: roles.surfaceContainerHigh,
      })}
    >
      <Icon />
      <Typography variant="bodyMedium" sx={{ flex: 1 }}>
        {text}
      </Typography>
      <RetryButton onRetry={onRetry} />
    </Box>
  )
}
