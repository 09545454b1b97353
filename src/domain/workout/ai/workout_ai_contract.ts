import type { WorkoutMovement } from '../movements/workout_movement'
import { detailLimits } from '../programs/program_draft'
import { type ProgramSchedule, scheduleTypes } from '../programs/program_schedule'
import type { WorkoutProgramSession } from '../programs/program_tree'

/**
 * What a coach decides before an AI assistant writes a program. The application sends nothing to the assistant: the
 * coach copies a prompt to it and pastes its answer here.
 */
export interface WorkoutAiFrame {
  /** Numbers that the type of schedule does not use are null. */
  readonly schedule: ProgramSchedule
  /** The movements that the program may use. */
  readonly movements: readonly WorkoutMovement[]
}

/** The program as the assistant wrote it. */
export interface WorkoutAiDraft {
  readonly name: string
  readonly description: string
  readonly sessions: readonly WorkoutProgramSession[]
}

export type WorkoutAiIssueCode =
  | 'size'
  | 'depth'
  | 'budget'
  | 'json'
  | 'object'
  | 'unknown'
  | 'required'
  | 'version'
  | 'schedule'
  | 'children'
  | 'text'
  | 'integer'
  | 'number'
  | 'movement'
  | 'enum'
  | 'target'
  | 'percentage'
  | 'stages'
  | 'input'

/** A fault and its JSON path: `$` is the whole answer, `$.sessions[0].name` the name of the first session. */
export interface WorkoutAiIssue {
  readonly path: string
  readonly code: WorkoutAiIssueCode
}

/** Either a draft, or the issues that prevent one. */
export interface WorkoutAiResult {
  readonly draft: WorkoutAiDraft | null
  readonly issues: readonly WorkoutAiIssue[]
}

/** The fields of each kind of object in an answer, in the order in which the prompt lists them. */
export const contractFields = {
  program: [
    'schemaVersion',
    'name',
    'description',
    'scheduleType',
    'intervalDays',
    'repeatWeeks',
    'rotationCount',
    'sessions',
  ],
  session: ['name', 'weekOffset', 'dayOfWeek', 'sections'],
  section: ['name', 'restAfterSectionSeconds', 'blocks'],
  block: ['name', 'roundsCount', 'restAfterRoundSeconds', 'restAfterGroupSeconds', 'sets'],
  set: ['rows'],
  row: [
    'movementId',
    'targetType',
    'targetValue',
    'targetRepMin',
    'targetRepMax',
    'loadType',
    'loadValue',
    'targetRpe',
    'targetRir',
    'restSeconds',
    'notes',
  ],
} as const

export const contractLimits = {
  /** The limits of `name`, `notes` and `request` are in characters. */
  name: 200,
  notes: 700,
  integer: detailLimits.number,
  /** The largest number below 2^96: the fitness service cannot represent larger ones. */
  number: 7.922816251426433e28,
  percentage: [0.001, 100],
  targetRpe: [1, 10],
  targetRir: [0, 10],
  request: 4000,
} as const

export function isValidSchedule(schedule: ProgramSchedule): boolean {
  const { scheduleType, intervalDays, repeatWeeks, rotationCount } = schedule
  const isCount = (value: number | null, most: number = detailLimits.number) =>
    Number.isInteger(value) && Number(value) >= 1 && Number(value) <= most
  if (!scheduleTypes.some((type) => type === scheduleType)) return false
  if (scheduleType === 'Rotating') return isCount(rotationCount)
  if (scheduleType === 'Interval' && !isCount(intervalDays)) return false
  return scheduleType === 'Flexible' || isCount(repeatWeeks, detailLimits.weeks)
}
