import PersonOutlineRounded from '@mui/icons-material/PersonOutlineRounded'
import type { Ref } from 'react'
import { localDigits } from '@/core/formats/local_digits'
import { useTranslate } from '@/core/texts/translate'
import { AppTextField } from '@/presentation/shared/forms/app_text_field'

/** Shorter than what the service takes: longer names would be cut off in most places. */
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
