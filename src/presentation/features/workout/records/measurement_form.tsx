import HelpOutlineRounded from '@mui/icons-material/HelpOutlineRounded'
import { Box, IconButton, Typography } from '@mui/material'
import { useState } from 'react'
import { type Failure, toldAs } from '@/core/errors/failure'
import type { Result } from '@/core/errors/result'
import { parseDecimal } from '@/core/formats/numeric_input'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import type { MeasuredValues } from '@/domain/workout/records/body_measurement'
import {
  acceptsMeasurement,
  type EnteredMeasurementField,
  enteredMeasurementFields,
} from '@/domain/workout/records/measurement_field'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { AppTextField } from '@/presentation/shared/forms/app_text_field'
import { DateWheelPicker } from '@/presentation/shared/pickers/date_wheel_picker'
import { showMeasurementGuide } from './measurement_guide'
import { labelOf } from './measurement_texts'
import { RecordDialog } from './record_dialog'

type Save = (date: Date, values: MeasuredValues) => Promise<Result<string>>

/** Asks for new measurements, and returns the id of the saved record. `today`: the last day that can be chosen. */
export const askForMeasurements = (navigator: AppNavigator, today: Date, save: Save) =>
  navigator.push<string>(() => <MeasurementForm today={today} save={save} />, {
    kind: 'dialog',
    dismissible: false,
  })

type Texts = Readonly<Partial<Record<EnteredMeasurementField, string>>>

function MeasurementForm({ today, save }: { today: Date; save: Save }) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const [date, setDate] = useState(today)
  const [texts, setTexts] = useState<Texts>({})
  const submit = () => {
    const values = valuesOf(texts)
    if (Object.values(values).some((value) => value > 0)) return save(date, values)
    SnackBarHelper.show(translate.get('workout.records.measurement_required'), { type: 'warning' })
    return null
  }
  return (
    <RecordDialog title="workout.measurements.add" save={submit} explain={explain}>
      {(isSaving) => (
        <>
          <Typography variant="bodyMedium" sx={{ marginBottom: '16px' }}>
            {translate.get('workout.measurements.optional_hint')}
          </Typography>
          <DateWheelPicker
            labelKey="workout.measurements.date"
            value={date}
            lastDate={today}
            enabled={!isSaving}
            onChanged={setDate}
          />
          <Box sx={fieldsStyle}>
            <div>
              {enteredMeasurementFields.map((field) => (
                <AppTextField
                  key={field}
                  label={labelOf(field, translate)}
                  inputMode="decimal"
                  enabled={!isSaving}
                  value={texts[field] ?? ''}
                  onChanged={(text) => setTexts((before) => ({ ...before, [field]: text }))}
                  validate={(text) => findError(field, text)}
                  trailing={
                    <IconButton
                      edge="end"
                      aria-label={translate.get('workout.measurements.guide_title')}
                      onClick={() => showMeasurementGuide(navigator, field)}
                    >
                      <HelpOutlineRounded />
                    </IconButton>
                  }
                />
              ))}
            </div>
          </Box>
        </>
      )}
    </RecordDialog>
  )
}

/** Leaves out the fields that are empty, but not those with a zero. */
function valuesOf(texts: Texts): MeasuredValues {
  const values = enteredMeasurementFields.map((field) => [field, parseDecimal(texts[field] ?? '')] as const)
  return Object.fromEntries(values.filter(([, value]) => value !== null))
}

function findError(field: EnteredMeasurementField, text: string): TextKey | null {
  const value = parseDecimal(text)
  const isRight = text.trim() === '' || (value !== null && acceptsMeasurement(field, value))
  return isRight ? null : 'workout.records.invalid_measurement'
}

const explain = (failure: Failure): TextKey =>
  failure.messageKey === 'workout.measurements.date_exists'
    ? failure.messageKey
    : toldAs(failure, 'workout.measurements.save_failed')

const fieldsStyle = {
  containerType: 'inline-size',
  marginTop: '16px',
  '& > div': {
    display: 'grid',
    gap: '12px',
    '@container (width >= 440px)': { gridTemplateColumns: 'repeat(2, minmax(0, 1fr))' },
  },
} as const
