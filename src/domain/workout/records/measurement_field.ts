/** The fields of a body measurement, as the service names them, with their units and the largest accepted values. */
export const measurementFields = {
  weightKg: { unit: 'kg', maximum: 500 },
  heightCm: { unit: 'cm', maximum: 300 },
  neckCm: { unit: 'cm', maximum: 300 },
  shoulderCm: { unit: 'cm', maximum: 300 },
  chestCm: { unit: 'cm', maximum: 300 },
  waistCm: { unit: 'cm', maximum: 300 },
  hipCm: { unit: 'cm', maximum: 300 },
  thighCm: { unit: 'cm', maximum: 300 },
  calfCm: { unit: 'cm', maximum: 300 },
  upperArmCm: { unit: 'cm', maximum: 300 },
  forearmCm: { unit: 'cm', maximum: 300 },
  bodyFatPercentage: { unit: 'percent', maximum: 100 },
  /** Calculated by the service from weight and height. */
  bmi: { unit: null, maximum: null },
} as const satisfies Record<string, { unit: 'kg' | 'cm' | 'percent' | null; maximum: number | null }>

export type MeasurementField = keyof typeof measurementFields

/** In the order in which forms and cards show them. */
export const allMeasurementFields = Object.keys(measurementFields) as MeasurementField[]

export type EnteredMeasurementField = Exclude<MeasurementField, 'bmi'>

/** The fields that people enter themselves. */
export const enteredMeasurementFields = allMeasurementFields.filter(
  (field): field is EnteredMeasurementField => measurementFields[field].maximum !== null,
)

export function acceptsMeasurement(field: MeasurementField, value: number): boolean {
  const { maximum } = measurementFields[field]
  return maximum !== null && value >= 0 && value <= maximum
}
