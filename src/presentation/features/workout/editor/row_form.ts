import { parseDecimal } from '@/core/formats/numeric_input'
import type { TextKey } from '@/core/texts/text_table'
import { loadTypes, spelled, targetTypes, withoutHiddenNumbers } from '@/domain/workout/programs/prescription'
import { readWhole } from '@/domain/workout/programs/program_draft'
import type { WorkoutSetRow } from '@/domain/workout/programs/program_tree'

/** What a row asks for, as it is in the form: typed numbers are kept as texts. */
export interface RowForm {
  readonly targetType: string
  readonly targetValue: string
  readonly targetRepMin: string
  readonly targetRepMax: string
  readonly loadType: string
  readonly loadValue: string
  readonly targetRpe: string
  readonly targetRir: string
  readonly restSeconds: number
  readonly notes: string
}

export function rowFormOf(row: WorkoutSetRow): RowForm {
  const write = (value: number | null) => String(value ?? '')
  return {
    targetType: spelled(row.targetType, targetTypes),
    targetValue: write(row.targetValue),
    targetRepMin: write(row.targetRepMin),
    targetRepMax: write(row.targetRepMax),
    loadType: spelled(row.loadType, loadTypes),
    loadValue: write(row.loadValue),
    targetRpe: write(row.targetRpe),
    targetRir: write(row.targetRir),
    restSeconds: row.restSeconds ?? 0,
    notes: row.notes ?? '',
  }
}

export const rowOfForm = (row: WorkoutSetRow, form: RowForm): WorkoutSetRow =>
  withoutHiddenNumbers({
    ...row,
    ...form,
    targetValue: parseDecimal(form.targetValue),
    targetRepMin: readWhole(form.targetRepMin),
    targetRepMax: readWhole(form.targetRepMax),
    loadValue: parseDecimal(form.loadValue),
    targetRpe: parseDecimal(form.targetRpe),
    targetRir: parseDecimal(form.targetRir),
    notes: form.notes.trim() || null,
  })

/** The largest decimal number that the fitness service can keep. */
const largest = 7.922816251426433e28

const isWithin = (text: string, least: number, most = largest): boolean => {
  const value = parseDecimal(text)
  return value !== null && value >= least && value <= most
}
const orInvalid = (isRight: boolean): TextKey | null => (isRight ? null : 'workout.builder.invalid_value')

const isRepetitions = (text: string) => {
  const value = readWhole(text)
  return value !== null && value > 0 && value < 2 ** 31
}

export const isPercentage = (loadType: string): boolean =>
  loadType === 'percentage1rm' || loadType === 'bodyweight_percentage'

/** Each function checks a field that is shown, and returns the key of an error message or null. */
export const rowFaults = {
  targetValue: ({ targetValue }: RowForm) => orInvalid(isWithin(targetValue, Number.MIN_VALUE)),
  targetRepMin: ({ targetRepMin }: RowForm) => orInvalid(isRepetitions(targetRepMin)),
  targetRepMax: ({ targetRepMin, targetRepMax }: RowForm): TextKey | null => {
    if (!isRepetitions(targetRepMax)) return 'workout.builder.invalid_value'
    return Number(readWhole(targetRepMax)) < (readWhole(targetRepMin) ?? 0)
      ? 'workout.program.invalid_reps'
      : null
  },
  loadValue: ({ loadType, loadValue }: RowForm) =>
    orInvalid(
      isPercentage(loadType) ? isWithin(loadValue, 0.001, 100) : !loadValue.trim() || isWithin(loadValue, 0),
    ),
  targetRpe: ({ targetRpe }: RowForm) => orInvalid(!targetRpe.trim() || isWithin(targetRpe, 1, 10)),
  targetRir: ({ targetRir }: RowForm) => orInvalid(!targetRir.trim() || isWithin(targetRir, 0, 10)),
}
