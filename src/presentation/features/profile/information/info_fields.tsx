import { Alert, Stack } from '@mui/material'
import { useEffect, useRef } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import type { UserProfileInfo, UserProfileInfoEdit } from '@/domain/profile/user_profile_info'
import { useCubitState } from '@/platform/state_holders/hooks'
import { AppForm } from '@/presentation/shared/forms/app_form'
import { guideStep } from '@/presentation/shared/guide/guide_marks'
import { IdentityCard } from './fields/identity_card'
import { PhysicalInfoCard } from './fields/physical_info_card'
import type { InfoEditor } from './use_info_editor'
import type { UserProfileInfoCubit } from './user_profile_info_cubit'

interface InfoFieldsOptions {
  cubit: UserProfileInfoCubit
  info: UserProfileInfo
  editor: InfoEditor
  onVerify: () => void
}

const fieldLabels: Record<keyof UserProfileInfoEdit, TextKey> = {
  fullName: 'label.full_name',
  nationalId: 'financial.national_id',
  birthDate: 'label.birth_date',
  gender: 'label.gender',
  cityId: 'label.location',
  heightCm: 'profile_privacy.field_height',
  weightKg: 'profile_privacy.field_weight',
  bloodType: 'label.blood_type',
  visibility: 'profile_privacy.title',
}

/** Warns of the fields that were changed on another device while the form was open. */
function ChangedElsewhere({ cubit }: { cubit: UserProfileInfoCubit }) {
  const translate = useTranslate()
  const changes = useCubitState(cubit, (state) => state.changedElsewhere)
  const notice = useRef<HTMLDivElement>(null)
  // Scrolls to the warning. It stands above all fields, where the user might not see it.
  useEffect(() => {
    if (changes.length > 0) notice.current?.scrollIntoView({ block: 'center' })
  }, [changes])
  if (changes.length === 0) return null
  const fields = translate.list(changes.map((field) => translate.get(fieldLabels[field])))
  return (
    <Alert ref={notice} severity="warning">
      {translate.get('profile_privacy.changed_elsewhere', { fields })}
    </Alert>
  )
}

/** The form for all personal details, except for who may see them. */
export function InfoFields({ cubit, info, editor, onVerify }: InfoFieldsOptions) {
  const isSaving = useCubitState(cubit, (state) => state.isSaving)
  const fields = { form: editor.form, change: editor.change, enabled: !isSaving }
  return (
    <AppForm form={editor.fields}>
      <Stack
        {...guideStep('profileInfo.form')}
        spacing="16px"
        sx={{ maxWidth: 648, marginInline: 'auto', padding: '16px 24px 32px' }}
      >
        <ChangedElsewhere cubit={cubit} />
        <IdentityCard {...fields} info={info} place={cubit.place} onVerify={onVerify} />
        <PhysicalInfoCard {...fields} />
      </Stack>
    </AppForm>
  )
}
