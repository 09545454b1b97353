import type { WorkoutSetRow } from './program_tree'

/**
 * What a row asks for. The value counts repetitions, seconds, metres, kilocalories or, for "emom", minutes; a range
 * has its two bounds instead, and "amrap" (as many as possible) nothing. Rows keep types that are not listed here.
 */
export const targetTypes = ['reps', 'repRange', 'time', 'distance', 'calories', 'amrap', 'emom'] as const

/** Fixed and assisted loads are kilograms; a percentage is of the athlete's one-repetition maximum or body weight. */
export const loadTypes = [
  'none',
  'fixed',
  'percentage1rm',
  'bodyweight',
  'bodyweight_percentage',
  'assisted',
] as const

/** The type as it is written here; one that is unknown here stays as it is. */
export const spelled = (stored: string, types: readonly string[]): string =>
  types.find((type) => type.toLowerCase() === stored.toLowerCase()) ?? stored

/** From which percentages are worked out: an athlete's measurements as they were when the run began. */
export interface LoadBasis {
  readonly bodyWeightKg: number | null
  /** Kilograms by movement. */
  readonly oneRepMaxes: ReadonlyMap<string, number>
}

/** The load of a row for one athlete, where it is a percentage. */
export interface ResolvedLoad {
  readonly weightKg: number | null
  /** The measurement that the athlete lacks. */
  readonly missing: 'oneRepMax' | 'bodyWeight' | null
}

const nothingToResolve: ResolvedLoad = { weightKg: null, missing: null }

/** Without a basis there is no athlete, and nobody who lacks a measurement. */
export function resolveLoad(
  { loadType, loadValue, movementId }: WorkoutSetRow,
  basis: LoadBasis | null,
): ResolvedLoad {
  if (!basis) return nothingToResolve
  if (loadType !== 'percentage1rm' && loadType !== 'bodyweight_percentage') return nothingToResolve
  const isOfMaximum = loadType === 'percentage1rm'
  const whole = (isOfMaximum ? basis.oneRepMaxes.get(movementId) : basis.bodyWeightKg) ?? 0
  if (!(whole > 0)) return { weightKg: null, missing: isOfMaximum ? 'oneRepMax' : 'bodyWeight' }
  return { weightKg: loadValue === null ? null : Math.round((whole * loadValue) / 10) / 10, missing: null }
}

/** The row without numbers that its types do not use: a form hides them, and they would be saved unseen. */
export function withoutHiddenNumbers(row: WorkoutSetRow): WorkoutSetRow {
  const targetType = spelled(row.targetType, targetTypes)
  const isRange = targetType === 'repRange'
  const hasValue = !isRange && targetType !== 'amrap'
  const hasRange = isRange || !targetTypes.some((type) => type === targetType)
  const hasLoad = row.loadType !== 'none' && row.loadType !== 'bodyweight'
  return {
    ...row,
    targetValue: hasValue ? row.targetValue : null,
    targetRepMin: hasRange ? row.targetRepMin : null,
    targetRepMax: hasRange ? row.targetRepMax : null,
    loadValue: hasLoad ? row.loadValue : null,
  }
}
