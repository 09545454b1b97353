import CheckRounded from '@mui/icons-material/CheckRounded'
import { useEffect } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { UserProfileInfo } from '@/domain/profile/user_profile_info'
import { useClose, useNavigator } from '@/platform/navigation/navigator_view'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { useUnsavedChanges } from '@/presentation/shared/dialogs/use_unsaved_changes'
import { FormActionBar } from '@/presentation/shared/forms/form_action_bar'
import { guidePage, guideStep } from '@/presentation/shared/guide/guide_marks'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { useNotices } from '@/presentation/shared/notices/use_notices'
import { InfoFields } from './info_fields'
import { InfoPlaceholder } from './info_placeholder'
import { PrivacyButton } from './privacy_button'
import { useIdentityVerification } from './use_identity_verification'
import { useInfoEditor } from './use_info_editor'
import type { UserProfileInfoCubit } from './user_profile_info_cubit'

interface UserProfileInfoPageProps {
  createCubit: () => UserProfileInfoCubit
  /** Opens the page where users verify their national ID. Resolves when the page is closed. */
  openVerification: () => Promise<unknown>
}

/** Lets the account's user edit their personal details. Closes with true if these are saved. */
export function UserProfileInfoPage({ createCubit, openVerification }: UserProfileInfoPageProps) {
  const translate = useTranslate()
  const cubit = useOwned(createCubit)
  const { info, loadErrorKey } = useCubitState(cubit)
  useNotices(cubit)
  useEffect(() => void cubit.load(), [cubit])
  if (info) return <InfoEditorPage cubit={cubit} info={info} openVerification={openVerification} />
  return (
    <AppScaffold title={translate.get('label.additional_information')}>
      <InfoPlaceholder errorKey={loadErrorKey} onRetry={cubit.load} />
    </AppScaffold>
  )
}

interface InfoEditorPageProps extends Pick<UserProfileInfoPageProps, 'openVerification'> {
  cubit: UserProfileInfoCubit
  info: UserProfileInfo
}

function InfoEditorPage({ cubit, info, openVerification }: InfoEditorPageProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const close = useClose<boolean>()
  const isSaving = useCubitState(cubit, (state) => state.isSaving)
  const editor = useInfoEditor(cubit, info)

  const { save, verify } = useIdentityVerification({
    cubit,
    editor,
    openVerification,
    onSaved: () => close(true),
    onDiscarded: () => close(false),
  })
  useUnsavedChanges({ isDirty: editor.isDirty, isSaving, save })
  return (
    <AppScaffold
      {...guidePage('profileInfo', { isReady: !isSaving })}
      title={translate.get('label.additional_information')}
      actions={
        <PrivacyButton
          value={editor.form.visibility}
          onChanged={(visibility) => editor.change({ visibility })}
          enabled={!isSaving}
        />
      }
      bottom={
        <FormActionBar
          margin={24}
          primaryIcon={CheckRounded}
          busy={isSaving}
          onPrimary={() => save()}
          onSecondary={() => navigator.back()}
          primaryWrapper={(button) => <div {...guideStep('profileInfo.save')}>{button}</div>}
        />
      }
    >
      <InfoFields cubit={cubit} info={info} editor={editor} onVerify={verify} />
    </AppScaffold>
  )
}
