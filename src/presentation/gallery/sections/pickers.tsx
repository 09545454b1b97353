/*
 * Tries out the date, year and wheel pickers, each holding its chosen value in local state. The
 * inline pickers are controlled: they report a change, the state takes it, and the new value comes
 * back as a prop. The sheet differs, as its answer arrives through a promise.
 */
import HotelRounded from '@mui/icons-material/HotelRounded'
import { Box, Button } from '@mui/material'
import { useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { AppForm, useAppForm } from '@/presentation/shared/forms/app_form'
import { DateWheelPicker } from '@/presentation/shared/pickers/date_wheel_picker'
import { FlatWheelPicker } from '@/presentation/shared/pickers/flat_wheel_picker'
import { showWheelPickerSheet } from '@/presentation/shared/pickers/wheel_picker_sheet'
import { YearPickerField } from '@/presentation/shared/pickers/year_picker_field'
import type { GallerySection } from '../section'

function Dates() {
  const [date, setDate] = useState<Date | null>(null)
  return (
    <AppForm form={useAppForm()}>
      <DateWheelPicker labelKey="label.birth_date" value={date} onChanged={setDate} />
    </AppForm>
  )
}

function NarrowDates() {
  // Months count from 0 in `Date`, so this is 22 September 2001. A set date fills the picker from
  // the start, unlike the null in `Dates`.
  const [date, setDate] = useState<Date | null>(new Date(2001, 8, 22))
  return (
    <Box sx={{ width: 270 }}>
      <DateWheelPicker labelKey="label.birth_date" value={date} onChanged={setDate} />
    </Box>
  )
}

function Years() {
  const translate = useTranslate()
  const [year, setYear] = useState<number | null>(null)
  return <YearPickerField label={translate.get('label.year')} value={year} onChanged={setYear} />
}

function Wheel() {
  const translate = useTranslate()
  // The labels are built from the index, so this starts at "3 kg" on a wheel that runs from "0 kg"
  // to "39 kg".
  const [index, setIndex] = useState(3)
  return (
    <Box sx={{ height: 240 }}>
      <FlatWheelPicker
        label={translate.get('label.month')}
        selectedIndex={index}
        itemCount={40}
        labelBuilder={(each) => `${each} kg`}
        onSelectedItemChanged={setIndex}
      />
    </Box>
  )
}

function Sheet() {
  const navigator = useNavigator()
  const [answer, setAnswer] = useState<number | undefined>()
  const pick = async () => {
    // Value and index are equal here, so a fallback index of 8 means "8 h".
    const options = Array.from({ length: 24 }, (_, hour) => ({ value: hour, label: `${hour} h` }))
    setAnswer(
      await showWheelPickerSheet(navigator, {
        icon: HotelRounded,
        title: 'Sleep',
        options,
        fallbackIndex: 8,
      }),
    )
  }
  // `??` replaces only null and undefined, so an answer of 0 hours is shown as 0 and not as a
  // dash.
  return (
    <Button variant="filled" onClick={pick}>
      {answer ?? '—'}
    </Button>
  )
}

export const section: GallerySection = {
  title: 'Date, year and wheel pickers',
  examples: { date: Dates, 'date in a narrow place': NarrowDates, year: Years, wheel: Wheel, sheet: Sheet },
}
