import { Box, type Theme, Typography } from '@mui/material'
import { type ReactNode, useEffect } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { UserProfileInfo } from '@/domain/profile/user_profile_info'
import { useBlocState, useOwned } from '@/platform/bloc/hooks'
import { useBackRefusal, useNavigator } from '@/platform/navigation/navigator_view'
import { UnsavedChangesDialog } from '@/presentation/shared/dialogs/unsaved_changes_dialog'
import { useNotices } from '@/presentation/shared/notices/use_notices'
import { InfoFields } from '../information/info_fields'
import { InfoPlaceholder } from '../information/info_placeholder'
import { PrivacyButton } from '../information/privacy_button'
import { useIdentityVerification } from '../information/use_identity_verification'
import { useInfoEditor } from '../information/use_info_editor'
import type { UserProfileInfoCubit } from '../information/user_profile_info_cubit'
import type { ProfileOnboardingBloc } from './profile_onboarding_bloc'
import { ChangeOnboardingStep } from './profile_onboarding_event'
import { ProfileOnboardingFrame } from './profile_onboarding_frame'

interface ProfileOnboardingInformationPageProps {
  bloc: ProfileOnboardingBloc
  createCubit: () => UserProfileInfoCubit
  /** Opens the page that proves the national ID, and ends when it is closed. */
  openVerification: () => Promise<unknown>
}

/** The personal details, for whoever wants to give them right away. */
export function ProfileOnboardingInformationPage({
  bloc,
  createCubit,
  openVerification,
}: ProfileOnboardingInformationPageProps) {
  const cubit = useOwned(createCubit)
  const { info, loadErrorKey } = useBlocState(cubit)
  useNotices(cubit)
  useEffect(() => void cubit.load(), [cubit])
  if (info) return <InformationStep {...{ bloc, cubit, info, openVerification }} />
  return (
    <InformationFrame bloc={bloc} onLeave={(to) => bloc.add(new ChangeOnboardingStep(to))}>
      <InfoPlaceholder errorKey={loadErrorKey} onRetry={cubit.load} />
    </InformationFrame>
  )
}

interface InformationStepProps
  extends Pick<ProfileOnboardingInformationPageProps, 'bloc' | 'openVerification'> {
  cubit: UserProfileInfoCubit
  info: UserProfileInfo
}

function InformationStep({ bloc, cubit, info, openVerification }: InformationStepProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const isSaving = useBlocState(cubit, (state) => state.isSaving)
  const isLeaving = useBlocState(bloc, (state) => state.busy)
  const editor = useInfoEditor(cubit, info)

  const go = (to: Direction) => bloc.add(new ChangeOnboardingStep(to))
  const { save, verify } = useIdentityVerification({
    cubit,
    editor,
    openVerification,
    onSaved: () => go('next'),
    onDiscarded: editor.reset,
  })
  const saveAndGo = (to: Direction) => save(() => go(to))
  const leave = async (to: Direction) => {
    if (isSaving || isLeaving) return
    // Who skips the step has not come to save.
    const action = editor.isDirty
      ? await UnsavedChangesDialog.show(navigator, { continueEditing: to === 'next' })
      : 'discard'
    if (action === 'discard') go(to)
    if (action === 'save') await saveAndGo(to)
  }
  return (
    <InformationFrame
      bloc={bloc}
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

type Direction = ChangeOnboardingStep['to']

interface InformationFrameProps {
  bloc: ProfileOnboardingBloc
  isSaving?: boolean
  /** Absent until there is something to save. */
  onSave?: () => void
  onLeave: (to: Direction) => void
  children: ReactNode
}

function InformationFrame({ bloc, isSaving = false, onSave, onLeave, children }: InformationFrameProps) {
  const translate = useTranslate()
  const { step, busy, errorKey } = useBlocState(bloc)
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
      onRetry={bloc.retry}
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
