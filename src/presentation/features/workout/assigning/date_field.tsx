import CalendarMonthOutlined from '@mui/icons-material/CalendarMonthOutlined'
import ExpandMoreRounded from '@mui/icons-material/ExpandMoreRounded'
import { Box, Button } from '@mui/material'
import { useState } from 'react'
import { toCalendarDate } from '@/core/formats/format_date'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { useClose, useNavigator } from '@/platform/navigation/navigator_view'
import { useChoice } from '@/platform/navigation/use_choice'
import { SheetHandle } from '@/presentation/shared/dialogs/sheet_handle'
import { AppFormField, type FormValue } from '@/presentation/shared/forms/app_form_field'
import { AppPickerField } from '@/presentation/shared/forms/app_picker_field'
import { DateWheelPicker } from '@/presentation/shared/pickers/date_wheel_picker'

interface DateFieldProps extends FormValue<Date | null> {
  label: TextKey
  /** The date with which the choice begins if there is no value. */
  initial: Date
  lastDate: Date
  enabled: boolean
  onChanged: (date: Date) => void
}

/** A field for an upcoming day, which is chosen in a sheet. */
export function DateField({ label, value, validate, initial, lastDate, enabled, onChanged }: DateFieldProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const pick = useChoice(
    () =>
      navigator.push<Date>(() => <DateSheet label={label} initial={value ?? initial} lastDate={lastDate} />, {
        kind: 'sheet',
      }),
    onChanged,
  )
  return (
    <AppFormField value={value} validate={validate}>
      <AppPickerField
        aria-haspopup="dialog"
        label={translate.get(label)}
        valueText={value && toCalendarDate(value, translate.language)}
        hint={translate.get('workout.assign.select_end_date')}
        enabled={enabled}
        leadingIcon={CalendarMonthOutlined}
        trailingIcon={ExpandMoreRounded}
        onTap={pick}
      />
    </AppFormField>
  )
}

function DateSheet({ label, initial, lastDate }: Pick<DateFieldProps, 'label' | 'initial' | 'lastDate'>) {
  const translate = useTranslate()
  const close = useClose<Date>()
  const [date, setDate] = useState(initial)
  return (
    <Box sx={{ width: '100%', maxWidth: 560, marginInline: 'auto', padding: '0 16px 24px' }}>
      <SheetHandle />
      <DateWheelPicker labelKey={label} value={date} lastDate={lastDate} onChanged={setDate} />
      <Button variant="filled" fullWidth onClick={() => close(date)} sx={{ marginTop: '20px' }}>
        {translate.get('label.confirm_selection')}
      </Button>
    </Box>
  )
}
