import { Button, DialogActions, DialogContent, DialogTitle, Typography } from '@mui/material'
import { Fragment } from 'react'
import { useTranslate } from '@/core/texts/translate'
import {
  type EnteredMeasurementField,
  enteredMeasurementFields,
} from '@/domain/workout/records/measurement_field'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'
import { labelOf } from './measurement_texts'

/** Explains how to measure a field, or all fields, so that results can be compared. */
export const showMeasurementGuide = (
  navigator: AppNavigator,
  field?: EnteredMeasurementField,
): Promise<void> =>
  navigator.push(() => <MeasurementGuide fields={field ? [field] : enteredMeasurementFields} />, {
    kind: 'dialog',
  })

function MeasurementGuide({ fields }: { fields: readonly EnteredMeasurementField[] }) {
  const translate = useTranslate()
  const close = useClose()
  return (
    <>
      <DialogTitle>{translate.get('workout.measurements.guide_title')}</DialogTitle>
      <DialogContent>
        <Typography variant="bodyMedium">{translate.get('workout.measurements.guide_general')}</Typography>
        {fields.map((field) => (
          <Fragment key={field}>
            <Typography variant="titleSmall" component="h3" sx={{ marginBlock: '16px 4px' }}>
              {labelOf(field, translate)}
            </Typography>
            <Typography variant="bodyMedium">
              {translate.get(`workout.measurements.guide.${field}`)}
            </Typography>
          </Fragment>
        ))}
        <Typography
          variant="bodySmall"
          sx={({ roles }) => ({ marginTop: '16px', color: roles.onSurfaceVariant })}
        >
          {translate.get('workout.measurements.guide_sources')}
        </Typography>
      </DialogContent>
      <DialogActions>
        <Button onClick={() => close()}>{translate.get('label.close')}</Button>
      </DialogActions>
    </>
  )
}
