import { Stack } from '@mui/material'
import type { UserProfileInfo } from '@/domain/profile/user_profile_info'
import { useBlocState } from '@/platform/bloc/hooks'
import { AppForm } from '@/presentation/shared/forms/app_form'
import { IdentityCard } from './fields/identity_card'
import { PhysicalInfoCard } from './fields/physical_info_card'
import type { ProfileInfoForm } from './profile_info_form'
import type { InfoEditor } from './use_info_editor'
import type { UserProfileInfoCubit } from './user_profile_info_cubit'

export interface InfoFieldsProps {
  form: ProfileInfoForm
  change: (changes: Partial<ProfileInfoForm>) => void
  enabled: boolean
}

interface InfoFieldsOptions {
  cubit: UserProfileInfoCubit
  info: UserProfileInfo
  editor: InfoEditor
  /** Absent where nobody can verify a national ID. */
  onVerify?: () => void
}

/** All personal details. */
export function InfoFields({ cubit, info, editor, onVerify }: InfoFieldsOptions) {
  const isSaving = useBlocState(cubit, (state) => state.isSaving)
  const fields = { form: editor.form, change: editor.change, enabled: !isSaving }
  return (
    <AppForm form={editor.fields}>
      <Stack spacing="16px" sx={{ maxWidth: 648, marginInline: 'auto', padding: '16px 24px 32px' }}>
        <IdentityCard {...fields} info={info} place={cubit.place} onVerify={onVerify} />
        <PhysicalInfoCard {...fields} />
      </Stack>
    </AppForm>
  )
}
