import CloseRounded from '@mui/icons-material/CloseRounded'
import EventOutlined from '@mui/icons-material/EventOutlined'
import KeyboardArrowDownRounded from '@mui/icons-material/KeyboardArrowDownRounded'
import { formatNumber } from '@/core/formats/format_number'
import { useTranslate } from '@/core/texts/translate'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useChoice } from '@/platform/navigation/use_choice'
import { AppFormField, type FormValue } from '@/presentation/shared/forms/app_form_field'
import { AppPickerField } from '@/presentation/shared/forms/app_picker_field'
import { showWheelPickerSheet } from './wheel_picker_sheet'
import { YearCalendar } from './year_calendar'

const yearsOffered = 81

interface YearPickerFieldProps extends FormValue<number | null> {
  label: string
  /** Gregorian, whatever the user's calendar is. */
  value: number | null
  onChanged: (year: number | null) => void
}

/** Lets the user choose a year of their own calendar. If there is one already, a tap clears it. */
export function YearPickerField({ label, value, validate, onChanged }: YearPickerFieldProps) {
  const navigator = useNavigator()
  const { language } = useTranslate()
  const calendar = YearCalendar.of(language)
  const pick = useChoice(
    () =>
      showWheelPickerSheet(navigator, {
        icon: EventOutlined,
        title: label,
        options: Array.from({ length: yearsOffered }, (_, index) => {
          const each = calendar.currentYear - index
          return { value: each, label: formatNumber(each, language) }
        }),
      }),
    (year) => onChanged(calendar.toGregorian(year)),
  )
  return (
    <AppFormField value={value} validate={validate}>
      <AppPickerField
        label={label}
        valueText={value === null ? null : calendar.label(value)}
        hint={label}
        leadingIcon={EventOutlined}
        trailingIcon={value === null ? KeyboardArrowDownRounded : CloseRounded}
        onTap={value === null ? pick : () => onChanged(null)}
      />
    </AppFormField>
  )
}
