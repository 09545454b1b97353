import { Box, type SvgIcon } from '@mui/material'
import { type FocusEvent, useMemo } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { FormValue } from './app_form_field'
import { AppTextField } from './app_text_field'
import { NumberFormatter } from './number_formatter'

interface NumberFieldProps extends FormValue<string> {
  label: string
  /**
   * The text of the field, with the digits of any language. To convert it to a number, use a function that reads them
   * all, such as `parseDecimal`.
   */
  value: string
  onChanged: (text: string) => void
  isWhole?: boolean
  maxLength?: number
  helperText?: string
  leadingIcon?: typeof SvgIcon
  enabled?: boolean
}

/** A field for a number. The focus selects all of it, because users tap on a number to enter another one. */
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
