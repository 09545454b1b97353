import { InputAdornment, type SvgIcon, TextField, type TextFieldProps, useForkRef } from '@mui/material'
import { type InputHTMLAttributes, type ReactNode, type Ref, useRef } from 'react'
import { type FieldError, useFormField } from './app_form'
import type { InputFormatter } from './input_formatter'
import { useFormattedInput } from './use_formatted_input'
import { VisuallyHidden } from './visually_hidden'

type FieldOptions = Pick<
  TextFieldProps,
  | 'autoComplete'
  | 'autoFocus'
  | 'helperText'
  | 'label'
  | 'maxRows'
  | 'minRows'
  | 'multiline'
  | 'name'
  | 'type'
>
type InputOptions = Pick<
  InputHTMLAttributes<HTMLInputElement>,
  'autoCapitalize' | 'dir' | 'enterKeyHint' | 'inputMode' | 'maxLength'
>

interface AppTextFieldProps extends FieldOptions, InputOptions {
  /** The input itself, to give it the focus. */
  ref?: Ref<HTMLInputElement>
  value: string
  onChanged: (text: string) => void
  hint?: string
  enabled?: boolean
  leadingIcon?: typeof SvgIcon
  trailing?: ReactNode
  formatter?: InputFormatter
  /** Asked when the form around the field is validated. Its answer shows in a snack bar, not under the field. */
  validate?: (text: string) => FieldError | undefined
}

/** A text field, inside an `AppForm` or alone. */
export function AppTextField({
  ref,
  value,
  onChanged,
  hint,
  enabled = true,
  leadingIcon: LeadingIcon,
  trailing,
  formatter,
  validate,
  helperText,
  autoCapitalize,
  dir,
  enterKeyHint,
  inputMode,
  maxLength,
  ...options
}: AppTextFieldProps) {
  const input = useRef<HTMLInputElement>(null)
  const inputRef = useForkRef(input, ref)
  const { error, forgive } = useFormField(input, () => validate?.(value))
  const {
    value: shownValue,
    onChange,
    ...composition
  } = useFormattedInput(
    value,
    (text) => {
      forgive()
      onChanged(text)
    },
    formatter,
  )
  return (
    <TextField
      {...options}
      fullWidth
      inputRef={inputRef}
      value={shownValue}
      onChange={onChange}
      placeholder={hint}
      disabled={!enabled}
      error={error !== null}
      helperText={helperText ?? (error && <VisuallyHidden>{error}</VisuallyHidden>)}
      slotProps={{
        htmlInput: { ...composition, autoCapitalize, dir, enterKeyHint, inputMode, maxLength },
        input: {
          startAdornment: LeadingIcon && (
            <InputAdornment position="start" sx={{ marginInlineEnd: '-4px' }}>
              <LeadingIcon sx={{ fontSize: 24 }} />
            </InputAdornment>
          ),
          endAdornment: trailing && <InputAdornment position="end">{trailing}</InputAdornment>,
        },
      }}
    />
  )
}
