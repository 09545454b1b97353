import ArrowBackRounded from '@mui/icons-material/ArrowBackRounded'
import CheckRounded from '@mui/icons-material/CheckRounded'
import { Box, Button, IconButton, Typography } from '@mui/material'
import type { ReactNode } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { mirroredIcon } from '@/core/theme/mirrored_icon'
import { type ProfileOnboardingStep, progressOf } from '@/domain/profile/profile_onboarding'
import { useFocusAfterwards } from '@/platform/navigation/focus_of_page'
import { useAimedAt } from '@/platform/taps/use_aimed_at'
import { FormActionBar } from '@/presentation/shared/forms/form_action_bar'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'

interface ProfileOnboardingFrameProps {
  step: Exclude<ProfileOnboardingStep, 'completed'>
  /** "Continue" by default. */
  primaryLabel?: string
  /** Without an action the button is disabled. */
  onPrimary?: () => void
  /** Absent on the first step. */
  onBack?: () => void
  /** Absent on a required step. */
  onSkip?: () => void
  busy: boolean
  /** Whether the user can go back or skip the step even while it is busy. */
  canLeaveWhileBusy?: boolean
  errorKey: TextKey | null
  onRetry: () => void
  /** Buttons to switch to another account or to log out, for a step that is required. */
  exits?: ReactNode
  children: ReactNode
}

/** The frame of all steps: the progress, the last error, and the buttons to continue, skip and go back. */
export function ProfileOnboardingFrame({
  step,
  primaryLabel,
  onPrimary,
  onBack,
  onSkip,
  busy,
  canLeaveWhileBusy = false,
  errorKey,
  onRetry,
  exits,
  children,
}: ProfileOnboardingFrameProps) {
  const translate = useTranslate()
  const progress = progressOf(step)
  const aimed = useAimedAt()
  useFocusAfterwards()
  const canLeave = !busy || canLeaveWhileBusy
  return (
    <AppScaffold
      title={translate.get('profile_onboarding.step', progress)}
      leading={
        onBack ? (
          <IconButton aria-label={translate.get('label.back')} disabled={!canLeave} onClick={onBack}>
            <ArrowBackRounded sx={mirroredIcon} />
          </IconButton>
        ) : null
      }
      barBottom={<ProgressBars {...progress} />}
      bottom={
        <FormActionBar
          margin={24}
          showSecondary={false}
          primaryLabel={primaryLabel ?? translate.get('label.continue')}
          primaryIcon={CheckRounded}
          busy={busy}
          onPrimary={onPrimary}
          primaryWrapper={(button) => (
            <>
              {button}
              <Box sx={{ marginTop: '4px' }}>
                {onSkip && (
                  <Button ref={aimed} fullWidth disabled={!canLeave} onClick={onSkip}>
                    {translate.get('profile_onboarding.skip')}
                  </Button>
                )}
                {exits}
              </Box>
            </>
          )}
        />
      }
    >
      {errorKey && <ErrorBanner text={translate.get(errorKey)} enabled={!busy} onRetry={onRetry} />}
      {children}
    </AppScaffold>
  )
}

/** Hidden from screen readers, because the title says the same in words. */
function ProgressBars({ step, total }: { step: number; total: number }) {
  return (
    <Box
      aria-hidden
      sx={{
        display: 'flex',
        gap: '8px',
        width: '100%',
        maxWidth: 600,
        margin: '0 auto',
        padding: '0 16px 12px',
      }}
    >
      {Array.from({ length: total }, (_, place) => (
        <Box
          // biome-ignore lint/suspicious/noArrayIndexKey: the bars differ only by their index
          key={place}
          sx={{
            flex: 1,
            height: 4,
            borderRadius: '4px',
            backgroundColor: 'currentcolor',
            opacity: place < step ? 1 : 0.25,
          }}
        />
      ))}
    </Box>
  )
}

interface ErrorBannerProps {
  text: string
  enabled: boolean
  onRetry: () => void
}

function ErrorBanner({ text, enabled, onRetry }: ErrorBannerProps) {
  const translate = useTranslate()
  return (
    <Box
      role="alert"
      sx={({ roles }) => ({
        display: 'flex',
        flexWrap: 'wrap',
        alignItems: 'center',
        gap: '8px',
        maxWidth: 600,
        margin: '16px auto 0',
        width: 'calc(100% - 32px)',
        padding: '8px 16px',
        borderRadius: '12px',
        backgroundColor: roles.errorContainer,
        color: roles.onErrorContainer,
        textAlign: 'start',
      })}
    >
      <Typography variant="bodyMedium" sx={{ flex: '1 1 12em', color: 'inherit' }}>
        {text}
      </Typography>
      <Button color="inherit" disabled={!enabled} onClick={onRetry}>
        {translate.get('label.try_again')}
      </Button>
    </Box>
  )
}
