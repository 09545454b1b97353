import HourglassTopRounded from '@mui/icons-material/HourglassTopRounded'
import RefreshRounded from '@mui/icons-material/RefreshRounded'
import { Box, Button, CircularProgress, type SvgIcon, Typography } from '@mui/material'
import { IconBadge } from './icon_badge'

interface AppFeedbackProps {
  icon: typeof SvgIcon
  title: string
  message?: string
  /** A button is shown only where there is both an action and its label. */
  action?: () => void
  actionLabel?: string
  actionIcon?: typeof SvgIcon
  loading?: boolean
}

/** Shown in place of content that is missing, could not be loaded, or is still loading. */
export function AppFeedback({
  icon,
  title,
  message,
  action,
  actionLabel,
  actionIcon: ActionIcon = RefreshRounded,
  loading = false,
}: AppFeedbackProps) {
  return (
    <Box
      role={loading ? 'status' : undefined}
      sx={{
        display: 'flex',
        flexDirection: 'column',
        alignItems: 'center',
        justifyContent: 'center',
        minHeight: '100%',
        padding: '24px',
        textAlign: 'center',
      }}
    >
      <IconBadge icon={icon} size={72} iconSize={32} />
      {loading && <CircularProgress size={24} thickness={4.6} sx={{ marginTop: '12px' }} />}
      <Typography variant="titleMedium" component="h2" sx={{ marginTop: '16px', fontWeight: 700 }}>
        {title}
      </Typography>
      {message && (
        <Typography
          variant="bodyMedium"
          sx={({ roles }) => ({ marginTop: '8px', maxWidth: 480, color: roles.onSurfaceVariant })}
        >
          {message}
        </Typography>
      )}
      {action && actionLabel && (
        <Button variant="filled" startIcon={<ActionIcon />} onClick={action} sx={{ marginTop: '16px' }}>
          {actionLabel}
        </Button>
      )}
    </Box>
  )
}

export function AppLoadingFeedback({ title, message }: { title: string; message?: string }) {
  return <AppFeedback icon={HourglassTopRounded} title={title} message={message} loading />
}
