import BadgeOutlined from '@mui/icons-material/BadgeOutlined'
import { useState } from 'react'
import { useBlocState } from '@/platform/bloc/hooks'
import { useBackRefusal } from '@/platform/navigation/navigator_view'
import { AppForm } from '@/presentation/shared/widgets/app_form'
import { useFocusWhen } from '@/presentation/shared/widgets/use_focus_when'
import { ProfileNameField } from './profile_name_field'
import { SubmitOnboardingName } from './profile_onboarding_event'
import { type OnboardingStepPageProps, ProfileOnboardingFrame } from './profile_onboarding_frame'

/** The one step that nobody can skip. */
export function ProfileOnboardingNamePage({ bloc, exits }: OnboardingStepPageProps) {
  const { step, name, errorKey, ...state } = useBlocState(bloc)
  const busy = state.busy || step !== 'name'
  const [text, setText] = useState(name)
  const field = useFocusWhen(!busy)
  useBackRefusal(true)
  const submit = text.trim() === '' ? undefined : () => bloc.add(new SubmitOnboardingName(text))
  return (
    <ProfileOnboardingFrame
      step="name"
      icon={BadgeOutlined}
      busy={busy}
      onPrimary={submit}
      errorKey={errorKey}
      onRetry={() => submit?.()}
      exits={exits}
    >
      <AppForm onSubmitted={submit}>
        <ProfileNameField ref={field} value={text} onChanged={setText} enabled={!busy} />
      </AppForm>
    </ProfileOnboardingFrame>
  )
}
