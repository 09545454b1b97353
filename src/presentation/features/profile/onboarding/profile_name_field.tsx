import PersonOutlineRounded from '@mui/icons-material/PersonOutlineRounded'
import type { Ref } from 'react'
import { localDigits } from '@/core/formats/local_digits'
import { useTranslate } from '@/core/texts/translate'
import { AppTextField } from '@/presentation/shared/forms/app_text_field'

/**
 * Stricter than `UpsertProfileNameUseCase`, because most views show a name on one line and would cut off a longer one.
 */
const maxNameLength = 30

interface ProfileNameFieldProps {
  ref?: Ref<HTMLInputElement>
  value: string
  onChanged: (text: string) => void
  enabled: boolean
}

export function ProfileNameField({ ref, value, onChanged, enabled }: ProfileNameFieldProps) {
  const translate = useTranslate()
  return (
    <AppTextField
      ref={ref}
      label={translate.get('label.chat_display_name')}
      leadingIcon={PersonOutlineRounded}
      value={value}
      onChanged={onChanged}
      enabled={enabled}
      maxLength={maxNameLength}
      helperText={localDigits(`${value.length} / ${maxNameLength}`, translate.language)}
      name="name"
      autoComplete="name"
      autoCapitalize="words"
    />
  )
}
