import { formatNumber } from '@/core/formats/format_number'
import type { TextKey } from '@/core/texts/text_table'
import type { Translate } from '@/core/texts/translate'
import type { ResolvedLoad } from '@/domain/workout/programs/prescription'
import type { WorkoutSetRow } from '@/domain/workout/programs/program_tree'
import type { RestLabel } from '@/domain/workout/runs/execution_plan'
import { formatWorkoutDuration } from './format_workout_duration'

interface Description {
  /** For one athlete: the load in kilograms, if the row has it in percent. */
  load?: ResolvedLoad
  /** The text for the pause after the row. Without it, the pause is not mentioned. */
  restLabel?: RestLabel
}

type CountedKey =
  | 'workout.execution.minutes'
  | 'workout.execution.seconds'
  | 'workout.target.reps'
  | 'workout.target.meters'
  | 'workout.target.kilocalories'

const loadLabels: Readonly<Record<string, TextKey>> = {
  fixed: 'workout.load.fixed',
  percentage1rm: 'workout.load.percentage1rm',
  bodyweight: 'workout.load.bodyweight',
  bodyweight_percentage: 'workout.load.bodyweight_percentage',
  assisted: 'workout.load.assisted',
}

/** Describes a row in short texts: target, load, effort, rest, and whether there are notes. */
export function describePrescription(
  translate: Translate,
  row: WorkoutSetRow,
  { load, restLabel }: Description,
): string[] {
  const { targetRpe, targetRir, restSeconds, notes } = row
  const write = (value: number) => formatNumber(value, translate.language)
  return [
    describeTarget(translate, row),
    describeLoad(translate, row),
    load?.weightKg != null && translate.get('workout.load.calculated', { value: write(load.weightKg) }),
    load?.missing === 'oneRepMax' && translate.get('workout.load.one_rep_max_missing'),
    load?.missing === 'bodyWeight' && translate.get('workout.load.bodyweight_missing'),
    targetRpe !== null && translate.get('workout.set.rpe_tag', { value: write(targetRpe) }),
    targetRir !== null && translate.get('workout.set.rir_tag', { value: write(targetRir) }),
    restLabel &&
      restSeconds !== null &&
      restSeconds > 0 &&
      `${translate.get(restLabel)}: ${formatWorkoutDuration(restSeconds, translate.language)}`,
    Boolean(notes?.trim()) && translate.get('workout.set.has_notes'),
  ].filter((text) => typeof text === 'string' && text !== '') as string[]
}

function describeTarget(
  translate: Translate,
  { targetType, targetValue, targetRepMin, targetRepMax }: WorkoutSetRow,
): string {
  const counted = (key: CountedKey, n = targetValue) => (n === null ? '–' : translate.get(key, { n }))
  switch (targetType.toLowerCase()) {
    case 'reprange':
      return translate.get('workout.target.reps_between', {
        min: targetRepMin ?? '–',
        max: targetRepMax ?? '–',
      })
    case 'reps':
      return counted('workout.target.reps', targetValue && Math.round(targetValue))
    case 'time':
      return counted('workout.execution.seconds')
    case 'distance':
      return counted('workout.target.meters')
    case 'calories':
      return counted('workout.target.kilocalories')
    case 'amrap':
      return translate.get('workout.target.amrap')
    case 'emom':
      return `${translate.get('workout.target.emom')} · ${counted('workout.execution.minutes')}`
    default:
      return targetType
  }
}

function describeLoad(translate: Translate, { loadType, loadValue }: WorkoutSetRow): string | null {
  const type = translate.get(loadLabels[loadType] ?? 'workout.load.none')
  if (loadValue === null) return loadType === 'none' ? null : type
  // A right-to-left isolate. Otherwise, a Persian number after the Latin letters of "1RM" would be on the wrong side.
  const isolated = translate.language === 'fa' ? `\u2067${type}\u2069` : type
  return translate.get('workout.set.load_tag', {
    type: isolated,
    value: describeValue(translate, loadType, loadValue),
  })
}

function describeValue(translate: Translate, loadType: string, value: number): string {
  if (loadType === 'percentage1rm' || loadType === 'bodyweight_percentage') {
    return translate.get('label.percent', { n: Math.round(value) })
  }
  const number = formatNumber(value, translate.language)
  return loadType === 'fixed' ? translate.get('workout.set.kg_value', { value: number }) : number
}
