import { Box, Divider, InputAdornment, TextField, useForkRef } from '@mui/material'
import { type Ref, useEffectEvent, useLayoutEffect, useMemo, useRef } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { LeftToRight } from '@/core/theme/app_theme_provider'
import { useFormattedInput } from '@/presentation/shared/forms/use_formatted_input'
import { DialCodeChip } from './dial_code_chip'
import { takeEarlyText } from './early_text'
import { digitsOf, PhoneNumberFormatter } from './phone_number_formatter'

interface PhoneInputFieldProps {
  /** The input element, for example to focus it. */
  ref?: Ref<HTMLInputElement>
  dialCode: string
  /** The national number, digits only. */
  value: string
  onChanged: (number: string) => void
  /** What the keyboard's action key does, apart from closing the keyboard. */
  onSubmitted?: () => void
  enabled?: boolean
}

/** A field for a mobile number, behind the dial code of its country. Accepts pasted numbers in all usual formats. */
export function PhoneInputField({
  ref,
  dialCode,
  value,
  onChanged,
  onSubmitted,
  enabled = true,
}: PhoneInputFieldProps) {
  const translate = useTranslate()
  const formatter = useMemo(() => new PhoneNumberFormatter(dialCode), [dialCode])
  const {
    value: shownValue,
    onChange,
    ...composition
  } = useFormattedInput(formatter.format(value), (text) => onChanged(digitsOf(text)), formatter)
  const input = useRef<HTMLInputElement>(null)
  const takeOver = useEffectEvent(() => {
    const written = takeEarlyText()
    if (!written || !input.current) return
    input.current.value ||= written
    onChange({ target: input.current })
  })
  useLayoutEffect(() => takeOver(), [])
  const name = translate.get('label.phone_number')
  return (
    <Box>
      <LeftToRight>
        <TextField
          fullWidth
          type="tel"
          autoComplete="tel-national"
          inputRef={useForkRef(ref, input)}
          value={shownValue}
          onChange={onChange}
          disabled={!enabled}
          placeholder={dialCode === '+98' ? '912 345 6789' : name}
          onKeyDown={({ key, target }) => {
            if (key !== 'Enter' || !(target instanceof HTMLElement)) return
            target.blur()
            onSubmitted?.()
          }}
          slotProps={{
            htmlInput: { ...composition, 'aria-label': name, inputMode: 'tel', enterKeyHint: 'done' },
            input: {
              startAdornment: (
                <InputAdornment position="start" sx={{ height: 'auto', maxHeight: 'none' }}>
                  <DialCodeChip dialCode={dialCode} />
                  <Divider orientation="vertical" flexItem sx={{ marginLeft: '12px' }} />
                </InputAdornment>
              ),
            },
          }}
        />
      </LeftToRight>
    </Box>
  )
}
