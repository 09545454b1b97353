import TimerOutlined from '@mui/icons-material/TimerOutlined'
import { Box, Button, Typography } from '@mui/material'
import { useState } from 'react'
import { localDigits } from '@/core/formats/local_digits'
import type { Language } from '@/core/texts/language'
import type { TextKey } from '@/core/texts/text_table'
import { type Translate, useTranslate } from '@/core/texts/translate'
import { useClose, useNavigator } from '@/platform/navigation/navigator_view'
import { useChoice } from '@/platform/navigation/use_choice'
import { SheetHandle } from '@/presentation/shared/dialogs/sheet_handle'
import { AppFormField } from '@/presentation/shared/forms/app_form_field'
import { AppPickerField } from '@/presentation/shared/forms/app_picker_field'
import { textScale } from '@/presentation/shared/layout/text_scale'
import { useAfterScrolling } from '@/presentation/shared/layout/use_after_scrolling'
import { FlatWheelPicker } from '@/presentation/shared/pickers/flat_wheel_picker'
import { formatWorkoutDuration } from '../shared/format_workout_duration'

interface DurationFieldProps {
  label: TextKey
  seconds: number
  onChanged: (seconds: number) => void
}

const longest = 3600

/** A field for a rest of up to an hour. */
export function DurationField({ label, seconds, onChanged }: DurationFieldProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const title = translate.get(label)
  const shown = Math.max(0, Math.min(longest, seconds))
  const pick = useChoice(
    () =>
      navigator.push<number>(() => <DurationSheet title={title} start={shown} />, {
        kind: 'sheet',
        label: title,
      }),
    onChanged,
  )
  return (
    <AppFormField value={shown}>
      <AppPickerField
        label={title}
        valueText={formatWorkoutDuration(shown, translate.language)}
        hint={title}
        trailingIcon={TimerOutlined}
        onTap={pick}
      />
    </AppFormField>
  )
}

/** The seconds to choose from: every fifth one, but only 0 with the full hour. */
const secondsIn = (minutes: number): number[] =>
  Array.from({ length: minutes * 60 >= longest ? 1 : 12 }, (_, place) => place * 5)

function DurationSheet({ title, start }: { title: string; start: number }) {
  const translate = useTranslate()
  const { language } = translate
  const close = useClose<number>()
  const [minutes, setMinutes] = useState(Math.floor(start / 60))
  const [seconds, setSeconds] = useState(start % 60)
  const minutesLabel = translate.get('workout.duration.minutes_label')
  const secondsLabel = translate.get('workout.duration.seconds_label')
  const options = secondsIn(minutes)
  const value = minutes * 60 + seconds
  const save = useAfterScrolling(() => close(value))
  const turnMinutes = (next: number) => {
    setMinutes(next)
    setSeconds(Math.min(seconds, secondsIn(next).at(-1) ?? 0))
  }
  return (
    <Box sx={sheetStyle}>
      <SheetHandle />
      <Typography variant="titleLarge" component="h2">
        {title}
      </Typography>
      <Typography variant="headlineMedium" component="p" dir="ltr" sx={{ marginTop: '8px' }}>
        {`${twoDigits(minutes, language)}:${twoDigits(seconds, language)}`}
      </Typography>
      <Typography variant="bodySmall">{sayDuration(translate, value)}</Typography>
      <Box
        dir="ltr"
        sx={{
          display: 'grid',
          grid: `auto ${168 * textScale()}px / 1fr 1fr`,
          columnGap: '12px',
          marginTop: '12px',
        }}
      >
        {[minutesLabel, secondsLabel].map((label) => (
          // Hidden from screen readers, because the wheels have the same labels.
          <Typography key={label} variant="labelLarge" component="span" aria-hidden>
            {label}
          </Typography>
        ))}
        <FlatWheelPicker
          label={minutesLabel}
          selectedIndex={minutes}
          itemCount={longest / 60 + 1}
          labelBuilder={(each) => twoDigits(each, language)}
          onSelectedItemChanged={turnMinutes}
        />
        <FlatWheelPicker
          label={secondsLabel}
          selectedIndex={options.indexOf(seconds)}
          itemCount={options.length}
          labelBuilder={(each) => twoDigits(Math.max(0, each) * 5, language)}
          onSelectedItemChanged={(index) => setSeconds(index * 5)}
        />
      </Box>
      <Box sx={{ display: 'flex', gap: '8px', marginTop: '12px' }}>
        <Button variant="outlined" fullWidth onClick={() => close(0)}>
          {translate.get('workout.duration.reset')}
        </Button>
        <Button variant="filled" fullWidth onClick={save}>
          {translate.get('label.save')}
        </Button>
      </Box>
    </Box>
  )
}

const twoDigits = (value: number, language: Language) => localDigits(String(value).padStart(2, '0'), language)

function sayDuration(translate: Translate, value: number): string {
  const [minutes, seconds] = [Math.floor(value / 60), value % 60]
  return [
    minutes > 0 && translate.get('workout.execution.minutes', { n: minutes }),
    (seconds > 0 || minutes === 0) && translate.get('workout.execution.seconds', { n: seconds }),
  ]
    .filter(Boolean)
    .join(' · ')
}

const sheetStyle = {
  width: '100%',
  maxWidth: 480,
  maxHeight: '85dvh',
  marginInline: 'auto',
  padding: '0 16px calc(16px + env(safe-area-inset-bottom))',
  overflow: 'auto',
  textAlign: 'center',
} as const
