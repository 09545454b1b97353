import { InputAdornment, type SvgIcon, TextField, type TextFieldProps } from '@mui/material'
import type { InputHTMLAttributes, ReactNode, Ref } from 'react'
import { directionOf } from '@/core/theme/text_direction'
import { AppFormField, type FormValue, useFieldErrorId } from './app_form_field'
import type { InputFormatter } from './input_formatter'
import { useFormattedInput } from './use_formatted_input'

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
  | 'rows'
  | 'type'
>
type InputOptions = Pick<
  InputHTMLAttributes<HTMLInputElement>,
  'autoCapitalize' | 'autoCorrect' | 'dir' | 'enterKeyHint' | 'inputMode' | 'maxLength' | 'spellCheck'
>

interface TextInputProps extends FieldOptions, InputOptions {
  /** The input element, for example to focus it. */
  ref?: Ref<HTMLInputElement>
  value: string
  onChanged: (text: string) => void
  hint?: string
  enabled?: boolean
  leadingIcon?: typeof SvgIcon
  trailing?: ReactNode
  formatter?: InputFormatter
}

/** A text field, inside an `AppForm` or alone. */
export function AppTextField({ validate, ...input }: TextInputProps & FormValue<string>) {
  return (
    <AppFormField value={input.value} validate={validate}>
      <TextInput {...input} />
    </AppFormField>
  )
}

function TextInput({
  ref,
  value,
  onChanged,
  hint,
  enabled = true,
  leadingIcon: LeadingIcon,
  trailing,
  formatter,
  autoCapitalize,
  autoCorrect,
  dir,
  enterKeyHint,
  inputMode,
  maxLength,
  spellCheck,
  ...options
}: TextInputProps) {
  const errorId = useFieldErrorId()
  const { value: shownValue, onChange, ...composition } = useFormattedInput(value, onChanged, formatter)
  return (
    <TextField
      {...options}
      fullWidth
      inputRef={ref}
      value={shownValue}
      onChange={onChange}
      placeholder={hint}
      disabled={!enabled}
      error={errorId !== undefined}
      sx={fieldStyle}
      slotProps={{
        htmlInput: {
          ...composition,
          ...(errorId && { 'aria-describedby': errorId }),
          autoCapitalize,
          autoCorrect,
          dir: dir ?? directionOf(shownValue),
          enterKeyHint,
          inputMode,
          maxLength,
          spellCheck,
        },
        input: {
          // The view library would measure the whole text after each change, although the height is fixed.
          inputComponent: options.rows ? 'textarea' : undefined,
          startAdornment: LeadingIcon && (
            // In a multiline field, there is no padding between the icon and the text.
            <InputAdornment position="start" sx={{ marginInlineEnd: options.multiline ? '10px' : '-4px' }}>
              <LeadingIcon sx={{ fontSize: 24 }} />
            </InputAdornment>
          ),
          endAdornment: trailing && <InputAdornment position="end">{trailing}</InputAdornment>,
        },
      }}
    />
  )
}

const fieldStyle = {
  containerType: 'inline-size',
  // In a narrow field, the text needs the space more than the icon before it.
  '@container (width < 220px)': {
    '& .MuiInputBase-adornedStart': { paddingLeft: 0 },
    '& .MuiInputAdornment-positionStart': { display: 'none' },
  },
}
