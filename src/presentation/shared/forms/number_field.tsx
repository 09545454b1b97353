import { Box, type SvgIcon } from '@mui/material'
import { type FocusEvent, useMemo } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { FormValue } from './app_form_field'
import { AppTextField } from './app_text_field'
import { NumberFormatter } from './number_formatter'

interface NumberFieldProps extends FormValue<string> {
  label: string
  /** What was typed, in any digits: `normalizeNumericInput` makes them those of a number. */
  value: string
  onChanged: (text: string) => void
  isWhole?: boolean
  maxLength?: number
  helperText?: string
  leadingIcon?: typeof SvgIcon
  enabled?: boolean
}

/** A number that is typed. Whoever taps on it wants another one, so the first digit takes the place of all. */
export function NumberField({ value, isWhole = false, maxLength, ...field }: NumberFieldProps) {
  const { language } = useTranslate()
  const formatter = useMemo(
    () => new NumberFormatter(language, { isWhole, maxLength }),
    [language, isWhole, maxLength],
  )
  return (
    <Box onFocus={selectAll} sx={{ display: 'grid', width: '100%' }}>
      <AppTextField
        {...field}
        inputMode={isWhole ? 'numeric' : 'decimal'}
        formatter={formatter}
        value={formatter.format(value)}
      />
    </Box>
  )
}

function selectAll({ target }: FocusEvent): void {
  if (target instanceof HTMLInputElement) target.select()
}
