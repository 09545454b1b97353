import DeleteOutlineRounded from '@mui/icons-material/DeleteOutlineRounded'
import ExpandMoreRounded from '@mui/icons-material/ExpandMoreRounded'
import { Box, Button, ButtonBase, Stack, Typography } from '@mui/material'
import { type ReactNode, useState } from 'react'
import { toCalendarDate } from '@/core/formats/format_date'
import { useTranslate } from '@/core/texts/translate'
import type { BodyMeasurement } from '@/domain/workout/records/body_measurement'
import { allMeasurementFields } from '@/domain/workout/records/measurement_field'
import { writeMeasure, writeMeasured } from './measurement_texts'

export interface MeasurementTileProps {
  measurement: BodyMeasurement
  isOpen: boolean
  onToggle: () => void
  onDelete: () => void
  /** Builds the photos and videos of the measurement. They tell `onBusy` whether something is being sent or deleted. */
  buildMedia: (onBusy: (isBusy: boolean) => void) => ReactNode
}

/** The measurements of a day. Unfolds to show all values, photos and videos. */
export function MeasurementTile({
  measurement,
  isOpen,
  onToggle,
  onDelete,
  buildMedia,
}: MeasurementTileProps) {
  const translate = useTranslate()
  const { date, values, attachmentCount } = measurement
  const [isBusy, setBusy] = useState(false)
  const shown = (['weightKg', 'heightCm'] as const).flatMap((field) => {
    const value = values[field] ?? 0
    return value > 0 ? writeMeasured(field, writeMeasure(value, translate), translate) : []
  })
  return (
    <Box
      component="section"
      sx={({ roles }) => ({ borderRadius: '20px', backgroundColor: roles.surfaceContainerLow })}
    >
      <ButtonBase
        aria-expanded={isOpen}
        onClick={onToggle}
        sx={{ display: 'flex', gap: '12px', width: '100%', padding: '16px', borderRadius: '20px' }}
      >
        <Box sx={{ flex: 1, minWidth: 0, textAlign: 'left' }}>
          <Typography variant="titleMedium" component="h3" sx={{ fontWeight: 700 }}>
            {toCalendarDate(date, translate.language)}
          </Typography>
          <Typography variant="bodySmall">
            {[
              ...shown,
              translate.get('workout.measurements.media.attachment_count', { n: attachmentCount }),
            ].join(' · ')}
          </Typography>
        </Box>
        <ExpandMoreRounded sx={{ rotate: isOpen ? '180deg' : 'none', transition: 'rotate 200ms linear' }} />
      </ButtonBase>
      {isOpen && (
        <Stack spacing="12px" sx={{ padding: '0 16px 16px' }}>
          <Values values={values} />
          {buildMedia(setBusy)}
          <Box sx={{ textAlign: 'right' }}>
            <Button color="error" startIcon={<DeleteOutlineRounded />} disabled={isBusy} onClick={onDelete}>
              {translate.get('workout.measurements.delete')}
            </Button>
          </Box>
        </Stack>
      )}
    </Box>
  )
}

function Values({ values }: Pick<BodyMeasurement, 'values'>) {
  const translate = useTranslate()
  return (
    <Box component="dl" sx={{ display: 'grid', gap: '8px', margin: 0 }}>
      {allMeasurementFields.map((field) => {
        const value = values[field]
        // Zero means "not measured", except for the body mass index, which is calculated.
        if (value === undefined || (value <= 0 && field !== 'bmi')) return null
        return (
          <Box key={field} sx={{ display: 'flex', justifyContent: 'space-between', gap: '16px' }}>
            <Typography variant="bodyMedium" component="dt">
              {translate.get(`workout.measurements.${field}`)}
            </Typography>
            <Typography variant="bodyMedium" component="dd" sx={{ margin: 0, fontWeight: 700 }}>
              {writeMeasured(field, writeMeasure(value, translate), translate)}
            </Typography>
          </Box>
        )
      })}
    </Box>
  )
}
