import CalendarMonthRounded from '@mui/icons-material/CalendarMonthRounded'
import { Box, Button, ButtonBase, Typography } from '@mui/material'
import { useState } from 'react'
import { toCalendarDate } from '@/core/formats/format_date'
import { useTranslate } from '@/core/texts/translate'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'
import { SheetHandle } from '@/presentation/shared/dialogs/sheet_handle'
import { ScaleDown } from '@/presentation/shared/layout/scale_down'
import { DateWheelPicker } from '@/presentation/shared/pickers/date_wheel_picker'

type End = 'from' | 'to'

interface ProgressDatesProps {
  from: Date
  to: Date
  onPick: (end: End) => void
}

/** Two buttons with the first and the last day of the period, to choose other ones. */
export function ProgressDates({ onPick, ...days }: ProgressDatesProps) {
  const translate = useTranslate()
  return (
    <Box
      sx={({ roles }) => ({
        display: 'grid',
        gridTemplateColumns: '1fr 1fr',
        border: `1px solid ${roles.outlineVariant}`,
        borderRadius: '12px',
        backgroundColor: roles.surfaceContainerLow,
      })}
    >
      {(['from', 'to'] as const).map((end) => (
        <ButtonBase
          key={end}
          onClick={() => onPick(end)}
          sx={({ roles }) => ({
            display: 'grid',
            justifyItems: 'start',
            gap: '4px',
            minWidth: 0,
            padding: '12px',
            ...(end === 'to' && { borderInlineStart: `1px solid ${roles.outlineVariant}` }),
          })}
        >
          <Typography
            variant="labelMedium"
            component="span"
            sx={{ display: 'flex', alignItems: 'center', gap: '8px' }}
          >
            <CalendarMonthRounded color="primary" sx={{ fontSize: 18 }} />
            {translate.get(`workout.progress.${end}`)}
          </Typography>
          <Typography variant="bodyLarge" component="span" dir="ltr" sx={{ fontWeight: 700 }}>
            <ScaleDown>{toCalendarDate(days[end], translate.language)}</ScaleDown>
          </Typography>
        </ButtonBase>
      ))}
    </Box>
  )
}

interface ProgressDayProps {
  end: End
  day: Date
  /** The last day that can be chosen. */
  today: Date
  /** Whether the period would be valid with this day. */
  isPossible: (day: Date) => boolean
}

/** Lets the user choose the first or the last day of the period. */
export const pickProgressDay = (navigator: AppNavigator, picked: ProgressDayProps) =>
  navigator.push<Date>(() => <ProgressDay {...picked} />, { kind: 'sheet' })

function ProgressDay({ end, day, today, isPossible }: ProgressDayProps) {
  const translate = useTranslate()
  const close = useClose<Date>()
  const [selected, setSelected] = useState(day)
  const [isRefused, setRefused] = useState(false)
  const change = (next: Date) => {
    setSelected(next)
    setRefused(false)
  }
  return (
    <Box sx={{ width: '100%', maxWidth: 520, marginInline: 'auto', padding: '0 16px 16px' }}>
      <SheetHandle />
      <DateWheelPicker
        labelKey={`workout.progress.${end}`}
        value={selected}
        lastDate={today}
        onChanged={change}
      />
      {isRefused && (
        <Typography variant="bodySmall" role="alert" color="error" sx={{ marginTop: '8px' }}>
          {translate.get('workout.progress.invalid_range')}
        </Typography>
      )}
      <Box sx={{ display: 'flex', flexWrap: 'wrap', justifyContent: 'end', gap: '8px', marginTop: '16px' }}>
        <Button onClick={() => close()}>{translate.get('label.cancel')}</Button>
        <Button variant="filled" onClick={() => (isPossible(selected) ? close(selected) : setRefused(true))}>
          {translate.get('label.confirm_selection')}
        </Button>
      </Box>
    </Box>
  )
}
