import BadgeOutlined from '@mui/icons-material/BadgeOutlined'
import { useState } from 'react'
import { useBlocState } from '@/platform/bloc/hooks'
import { useBackRefusal } from '@/platform/navigation/navigator_view'
import { AppForm } from '@/presentation/shared/widgets/app_form'
import { useFocusWhen } from '@/presentation/shared/widgets/use_focus_when'
import { ProfileNameField } from './profile_name_field'
import type { ProfileOnboardingBloc } from './profile_onboarding_bloc'
import { SubmitOnboardingName } from './profile_onboarding_event'
import { ProfileOnboardingFrame } from './profile_onboarding_frame'

/** The one step that nobody can skip or leave. */
export function ProfileOnboardingNamePage({ bloc }: { bloc: ProfileOnboardingBloc }) {
  const { name, busy, errorKey } = useBlocState(bloc)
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
    >
      <AppForm onSubmitted={submit}>
        <ProfileNameField ref={field} value={text} onChanged={setText} enabled={!busy} />
      </AppForm>
    </ProfileOnboardingFrame>
  )
}
