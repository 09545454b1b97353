import { formatNumber } from '@/core/formats/format_number'
import type { Translate } from '@/core/texts/translate'
import { type MeasurementField, measurementFields } from '@/domain/workout/records/measurement_field'

/** "72", "72.5" */
export function writeMeasure(value: number, { language }: Translate): string {
  return formatNumber(value, language, { grouped: true, decimals: Number.isInteger(value) ? 0 : 1 })
}

/** "72.5 kg" */
export function writeMeasured(field: MeasurementField, value: string, translate: Translate): string {
  return `${value} ${unitOf(field, translate)}`.trim()
}

/** "Weight (kg)" */
export function labelOf(field: MeasurementField, translate: Translate): string {
  const label = translate.get(`workout.measurements.${field}`)
  const unit = unitOf(field, translate)
  return unit ? translate.get('workout.measurements.label_with_unit', { label, unit }) : label
}

function unitOf(field: MeasurementField, translate: Translate): string {
  const { unit } = measurementFields[field]
  return unit ? translate.get(`workout.measurements.${unit}`) : ''
}
