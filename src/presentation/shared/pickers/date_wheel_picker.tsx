import CalendarMonthRounded from '@mui/icons-material/CalendarMonthRounded'
import KeyboardArrowDownRounded from '@mui/icons-material/KeyboardArrowDownRounded'
import { Box, Button } from '@mui/material'
import { useId, useState } from 'react'
import { formatNumber } from '@/core/formats/format_number'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useChoice } from '@/platform/navigation/use_choice'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { AppFieldLabel } from '@/presentation/shared/forms/app_field_label'
import { AppFormField, type FormValue } from '@/presentation/shared/forms/app_form_field'
import { AppPickerField } from '@/presentation/shared/forms/app_picker_field'
import type { CalendarDay } from './calendar_system'
import { DateChoice } from './date_choice'
import { showWheelPickerSheet, type WheelPickerOption } from './wheel_picker_sheet'

interface DateWheelPickerProps extends FormValue<Date | null> {
  enabled?: boolean
  /** Called with local midnight of the chosen day. */
  onChanged: (date: Date) => void
  labelKey: TextKey
  /** Today by default. */
  lastDate?: Date
  /** If there is no date yet: how many years before `lastDate` the choice of a year begins. */
  yearsBack?: number
}

/**
 * Lets the user choose a date in their own calendar: day, month and year one by one. If the value can be null, the
 * picker needs an `AppForm` that is validated, because that refuses an incomplete date.
 */
export function DateWheelPicker({
  value,
  validate,
  enabled = true,
  onChanged,
  labelKey,
  lastDate,
  yearsBack = 0,
}: DateWheelPickerProps) {
  const translate = useTranslate()
  const id = useId()
  const [parts, setParts] = useState<Partial<CalendarDay>>({})
  const choice = new DateChoice(translate.language, value, lastDate, parts)
  const numbered = (values: readonly number[]) =>
    values.map((each) => ({ value: each, label: formatNumber(each, translate.language) }))

  const select = (part: Partial<CalendarDay>) => {
    const date = choice.with(part)
    if (!date) {
      setParts({ ...choice.selected, ...part })
    } else if (choice.isTooLate(date)) {
      SnackBarHelper.show(translate.get('label.date_after_limit', { date: choice.limitLabel }), {
        type: 'warning',
      })
    } else {
      setParts({})
      onChanged(date)
    }
  }

  const isHalf = value === null && Object.keys(parts).length > 0
  const findError = () => (isHalf ? 'errors.date_incomplete' : validate?.(value))
  return (
    <AppFormField value={choice.selected} validate={value === null || validate ? findError : undefined}>
      <Box role="group" aria-labelledby={id} sx={{ containerType: 'inline-size' }}>
        <AppFieldLabel id={id} text={translate.get(labelKey)} />
        <Box
          sx={{
            display: 'grid',
            gridTemplateColumns: 'minmax(0, 3fr) minmax(0, 4fr) minmax(0, 3fr)',
            gap: '8px',
            marginTop: '8px',
            '@container (width < 280px)': { gridTemplateColumns: '1fr', gap: '12px', marginBottom: '12px' },
          }}
        >
          <DatePartField
            label={translate.get('label.day')}
            selected={choice.selected.day}
            enabled={enabled}
            options={numbered(choice.days)}
            onChanged={(day) => select({ day })}
          />
          <DatePartField
            label={translate.get('label.month')}
            selected={choice.selected.month}
            enabled={enabled}
            options={choice.system.monthKeys.map((key, index) => ({
              value: index + 1,
              label: translate.get(key),
            }))}
            onChanged={(month) => select({ month })}
          />
          <DatePartField
            label={translate.get('label.year')}
            selected={choice.selected.year}
            enabled={enabled}
            options={numbered(choice.years)}
            fallbackIndex={yearsBack}
            onChanged={(year) => select({ year })}
          />
        </Box>
        {isHalf && (
          <Button disabled={!enabled} onClick={() => setParts({})}>
            {translate.get('label.clear_date')}
          </Button>
        )}
      </Box>
    </AppFormField>
  )
}

interface DatePartFieldProps {
  label: string
  selected: number | undefined
  enabled: boolean
  options: readonly WheelPickerOption<number>[]
  fallbackIndex?: number
  onChanged: (value: number) => void
}

function DatePartField({ label, selected, enabled, options, fallbackIndex, onChanged }: DatePartFieldProps) {
  const navigator = useNavigator()
  const pick = useChoice(
    () =>
      showWheelPickerSheet(navigator, {
        icon: CalendarMonthRounded,
        title: label,
        options,
        selectedValue: selected,
        fallbackIndex,
      }),
    onChanged,
  )
  return (
    <AppPickerField
      compact
      aria-haspopup="dialog"
      label={label}
      valueText={options.find(({ value }) => value === selected)?.label}
      hint={label}
      enabled={enabled}
      trailingIcon={KeyboardArrowDownRounded}
      onTap={pick}
    />
  )
}
