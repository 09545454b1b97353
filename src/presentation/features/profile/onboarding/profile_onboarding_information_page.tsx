import { Box, type Theme, Typography } from '@mui/material'
import { type ReactNode, useEffect } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { UserProfileInfo } from '@/domain/profile/user_profile_info'
import { useBackRefusal, useNavigator } from '@/platform/navigation/navigator_view'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { UnsavedChangesDialog } from '@/presentation/shared/dialogs/unsaved_changes_dialog'
import { useNotices } from '@/presentation/shared/notices/use_notices'
import { InfoFields } from '../information/info_fields'
import { InfoPlaceholder } from '../information/info_placeholder'
import { PrivacyButton } from '../information/privacy_button'
import { useIdentityVerification } from '../information/use_identity_verification'
import { useInfoEditor } from '../information/use_info_editor'
import type { UserProfileInfoCubit } from '../information/user_profile_info_cubit'
import type { OnboardingDirection, ProfileOnboardingCubit } from './profile_onboarding_cubit'
import { ProfileOnboardingFrame } from './profile_onboarding_frame'

interface ProfileOnboardingInformationPageProps {
  onboarding: ProfileOnboardingCubit
  createCubit: () => UserProfileInfoCubit
  /** Opens the page where users verify their national ID. Resolves when the page is closed. */
  openVerification: () => Promise<unknown>
}

/** An optional step, for users who want to enter their personal details right away. */
export function ProfileOnboardingInformationPage({
  onboarding,
  createCubit,
  openVerification,
}: ProfileOnboardingInformationPageProps) {
  const cubit = useOwned(createCubit)
  const { info, loadErrorKey } = useCubitState(cubit)
  useNotices(cubit)
  useEffect(() => void cubit.load(), [cubit])
  if (info) return <InformationStep {...{ onboarding, cubit, info, openVerification }} />
  return (
    <InformationFrame onboarding={onboarding} onLeave={(to) => onboarding.goTo(to)}>
      <InfoPlaceholder errorKey={loadErrorKey} onRetry={cubit.load} />
    </InformationFrame>
  )
}

interface InformationStepProps
  extends Pick<ProfileOnboardingInformationPageProps, 'onboarding' | 'openVerification'> {
  cubit: UserProfileInfoCubit
  info: UserProfileInfo
}

function InformationStep({ onboarding, cubit, info, openVerification }: InformationStepProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const isSaving = useCubitState(cubit, (state) => state.isSaving)
  const isLeaving = useCubitState(onboarding, (state) => state.busy)
  const editor = useInfoEditor(cubit, info)

  const go = (to: OnboardingDirection) => onboarding.goTo(to)
  const { save, verify } = useIdentityVerification({
    cubit,
    editor,
    openVerification,
    onSaved: () => go('next'),
  })
  const saveAndGo = (to: OnboardingDirection) => save(() => go(to))
  const leave = async (to: OnboardingDirection) => {
    if (isSaving || isLeaving) return
    // Users who skip the step do not want to save, so the dialog offers to continue editing instead.
    const action = editor.isDirty
      ? await UnsavedChangesDialog.show(navigator, { continueEditing: to === 'next' })
      : 'discard'
    if (action === 'discard') go(to)
    if (action === 'save') await saveAndGo(to)
  }
  return (
    <InformationFrame
      onboarding={onboarding}
      isSaving={isSaving}
      onSave={() => saveAndGo('next')}
      onLeave={(to) => void leave(to)}
    >
      <Box sx={headingStyle}>
        <Typography variant="headlineSmall" component="h2" sx={{ fontWeight: 700 }}>
          {translate.get('label.additional_information')}
        </Typography>
        <Box sx={privacyStyle}>
          <PrivacyButton
            value={editor.form.visibility}
            onChanged={(visibility) => editor.change({ visibility })}
            enabled={!isSaving && !isLeaving}
          />
          <Typography variant="bodyMedium" sx={{ flex: 1 }}>
            {translate.get('profile_onboarding.information_description')}
          </Typography>
        </Box>
      </Box>
      <InfoFields cubit={cubit} info={info} editor={editor} onVerify={verify} />
    </InformationFrame>
  )
}

interface InformationFrameProps {
  onboarding: ProfileOnboardingCubit
  isSaving?: boolean
  /** Absent until the details have loaded. */
  onSave?: () => void
  onLeave: (to: OnboardingDirection) => void
  children: ReactNode
}

function InformationFrame({
  onboarding,
  isSaving = false,
  onSave,
  onLeave,
  children,
}: InformationFrameProps) {
  const translate = useTranslate()
  const { step, busy, errorKey } = useCubitState(onboarding)
  useBackRefusal(true, () => onLeave('back'))
  return (
    <ProfileOnboardingFrame
      step="information"
      primaryLabel={translate.get('profile_onboarding.save_finish')}
      onPrimary={onSave}
      onBack={() => onLeave('back')}
      onSkip={() => onLeave('next')}
      busy={busy || isSaving || step === 'completed'}
      errorKey={errorKey}
      onRetry={onboarding.retry}
    >
      {children}
    </ProfileOnboardingFrame>
  )
}

const headingStyle = {
  display: 'grid',
  gap: '12px',
  maxWidth: 648,
  marginInline: 'auto',
  padding: '24px 24px 0',
} as const

const privacyStyle = ({ roles }: Theme) => ({
  display: 'flex',
  alignItems: 'center',
  gap: '12px',
  padding: '12px',
  borderRadius: '16px',
  backgroundColor: roles.surfaceContainer,
})
