import type { WorkoutSetRow } from './program_tree'

/**
 * The types of a row's target. `targetValue` counts repetitions, seconds, metres, kilocalories or, for "emom", minutes.
 * "repRange" has `targetRepMin` and `targetRepMax` instead, and "amrap" (as many repetitions as possible) has no
 * number. Rows keep types that are not listed here.
 */
export const targetTypes = ['reps', 'repRange', 'time', 'distance', 'calories', 'amrap', 'emom'] as const

/** Fixed and assisted loads are in kilograms; percentages refer to the one-repetition maximum or the body weight. */
export const loadTypes = [
  'none',
  'fixed',
  'percentage1rm',
  'bodyweight',
  'bodyweight_percentage',
  'assisted',
] as const

/** Returns the type with the capitals that are used here. An unknown type is returned as it is. */
export const spelled = (stored: string, types: readonly string[]): string =>
  types.find((type) => type.toLowerCase() === stored.toLowerCase()) ?? stored

/** An athlete's measurements, from which loads in percent are calculated. A run keeps those with which it began. */
export interface LoadBasis {
  readonly bodyWeightKg: number | null
  /** In kilograms, by the movement's id. */
  readonly oneRepMaxes: ReadonlyMap<string, number>
}

/** The load of a row in kilograms, if it is given in percent. For other types of loads, both fields are null. */
export interface ResolvedLoad {
  readonly weightKg: number | null
  /** The measurement without which the load cannot be calculated. */
  readonly missing: 'oneRepMax' | 'bodyWeight' | null
}

const nothingToResolve: ResolvedLoad = { weightKg: null, missing: null }

/** Without a `basis`, as in a demonstration, nothing is calculated, and no measurement is reported as missing. */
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

/** Removes numbers that the row's types do not use: the form hides them, so they would be saved without being seen. */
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
