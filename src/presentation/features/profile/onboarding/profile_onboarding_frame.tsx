import CheckRounded from '@mui/icons-material/CheckRounded'
import { Box, Button, type SvgIcon, Typography } from '@mui/material'
import type { ReactNode } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import type { ProfileOnboardingStep } from '@/domain/entities/profile/profile_onboarding'
import { AppScaffold } from '@/presentation/shared/widgets/app_scaffold'
import { FormActionBar } from '@/presentation/shared/widgets/form_action_bar'
import { StepContent } from '@/presentation/shared/widgets/step_content'
import type { ProfileOnboardingBloc } from './profile_onboarding_bloc'

export interface OnboardingStepPageProps {
  bloc: ProfileOnboardingBloc
  /** Lead to another account: this one goes no further without an answer. */
  exits: ReactNode
}

interface ProfileOnboardingFrameProps {
  step: Exclude<ProfileOnboardingStep, 'completed'>
  icon: typeof SvgIcon
  /** Without an action the button is disabled. */
  onPrimary?: () => void
  busy: boolean
  errorKey: TextKey | null
  onRetry: () => void
  exits: ReactNode
  children: ReactNode
}

/** What all steps have in common: what is asked and why, what went wrong, and the way on. */
export function ProfileOnboardingFrame({
  step,
  icon,
  onPrimary,
  busy,
  errorKey,
  onRetry,
  exits,
  children,
}: ProfileOnboardingFrameProps) {
  const translate = useTranslate()
  return (
    <AppScaffold
      title={translate.get('label.profile')}
      leading={null}
      bottom={
        <FormActionBar
          showSecondary={false}
          primaryLabel={translate.get('profile_onboarding.continue')}
          primaryIcon={CheckRounded}
          busy={busy}
          onPrimary={onPrimary}
          primaryWrapper={(button) => (
            <>
              {button}
              <Box sx={{ marginTop: '8px' }}>{exits}</Box>
            </>
          )}
        />
      }
    >
      <StepContent
        icon={icon}
        title={translate.get(`profile_onboarding.${step}`)}
        description={translate.get(`profile_onboarding.${step}_description`)}
      >
        {children}
        {errorKey && <ErrorBanner text={translate.get(errorKey)} onRetry={onRetry} />}
      </StepContent>
    </AppScaffold>
  )
}

function ErrorBanner({ text, onRetry }: { text: string; onRetry: () => void }) {
  const translate = useTranslate()
  return (
    <Box
      role="alert"
      sx={({ roles }) => ({
        display: 'flex',
        flexWrap: 'wrap',
        alignItems: 'center',
        gap: '8px',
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
      <Button color="inherit" onClick={onRetry}>
        {translate.get('label.retry')}
      </Button>
    </Box>
  )
}
