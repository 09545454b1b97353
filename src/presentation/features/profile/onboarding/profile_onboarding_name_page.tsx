import BadgeOutlined from '@mui/icons-material/BadgeOutlined'
import { type ReactNode, useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { useBackRefusal } from '@/platform/navigation/navigator_view'
import { useCubitState } from '@/platform/state_holders/hooks'
import { AppForm } from '@/presentation/shared/forms/app_form'
import { useFocusWhen } from '@/presentation/shared/forms/use_focus_when'
import { StepContent } from '@/presentation/shared/layout/step_content'
import { ProfileNameField } from './profile_name_field'
import type { ProfileOnboardingCubit } from './profile_onboarding_cubit'
import { ProfileOnboardingFrame } from './profile_onboarding_frame'

interface ProfileOnboardingNamePageProps {
  onboarding: ProfileOnboardingCubit
  exits: ReactNode
}

/** The only step that cannot be skipped. */
export function ProfileOnboardingNamePage({ onboarding, exits }: ProfileOnboardingNamePageProps) {
  const translate = useTranslate()
  const { name, busy, errorKey } = useCubitState(onboarding)
  const [text, setText] = useState(name)
  const field = useFocusWhen(!busy)
  useBackRefusal(true)
  const submit = text.trim() === '' ? undefined : () => onboarding.submitName(text)
  return (
    <ProfileOnboardingFrame
      step="name"
      busy={busy}
      onPrimary={submit}
      errorKey={errorKey}
      onRetry={() => submit?.()}
      exits={exits}
    >
      <StepContent
        icon={BadgeOutlined}
        title={translate.get('profile_onboarding.name')}
        description={translate.get('profile_onboarding.name_description')}
      >
        <AppForm onSubmitted={submit}>
          <ProfileNameField ref={field} value={text} onChanged={setText} enabled={!busy} />
        </AppForm>
      </StepContent>
    </ProfileOnboardingFrame>
  )
}
