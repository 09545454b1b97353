/*
 * Turns a session, a section or a block into a list of short translated texts, in the order in
 * which they should be read. The functions only read the part they get, and leave out an entry
 * altogether when it does not apply.
 */
import type { TextKey } from '@/core/texts/text_table'
import type { Translate } from '@/core/texts/translate'
import { weekdayKey } from '@/domain/workout/programs/program_schedule'
import {
  countMovements,
  rowsIn,
  type WorkoutBlock,
  type WorkoutProgramSession,
  type WorkoutSection,
} from '@/domain/workout/programs/program_tree'
import { formatWorkoutDuration } from '../shared/format_workout_duration'

// Each function describes a part of a program in short texts, for its card.

export function describeSession(
  translate: Translate,
  { sections, dayOfWeek }: WorkoutProgramSession,
  isWeekly: boolean,
): string[] {
  // Counts the blocks of all sections: sections with 2, 0 and 3 blocks give 5.
  const groups = sections.reduce((sum, { blocks }) => sum + blocks.length, 0)
  // The day is compared with null, so a day with the number 0 would still be named.
  return [
    translate.get('workout.builder.sections_summary', { n: sections.length }),
    translate.get('workout.builder.groups_summary', { n: groups }),
    ...(isWeekly && dayOfWeek !== null ? [translate.getByName(weekdayKey(dayOfWeek))] : []),
  ]
}

/**
 * The rest is listed even if it is 0, unlike the rests of a block.
 */
export function describeSection(translate: Translate, section: WorkoutSection): string[] {
  const { blocks, restAfterSectionSeconds: rest } = section
  return [
    translate.get('workout.builder.groups_summary', { n: blocks.length }),
    translate.get('workout.program.movements_count', { n: countMovements(rowsIn(blocks)) }),
    translate.get('workout.builder.rest_summary', { time: formatWorkoutDuration(rest, translate.language) }),
  ]
}

/** Only this many movements of a block are named, because it can have far more. */
const mostNames = 20

/**
 * The count covers all rows, but the names are limited: 23 rows give 20 names and an ellipsis, and
 * exactly 20 give no ellipsis.
 */
export function describeBlock(translate: Translate, block: WorkoutBlock): string[] {
  const rows = rowsIn([block])
  // Returns a list, so that a rest of 0 adds no entry when it is spread.
  const rest = (key: TextKey, seconds: number) =>
    seconds > 0 ? [`${translate.get(key)}: ${formatWorkoutDuration(seconds, translate.language)}`] : []
  return [
    translate.get('workout.program.movements_count', { n: countMovements(rows) }),
    translate.get('workout.builder.rounds_summary', { n: block.roundsCount }),
    ...rows.slice(0, mostNames).map(({ movementName }) => movementName),
    ...(rows.length > mostNames ? ['…'] : []),
    ...rest('workout.block.rest_rounds', block.restAfterRoundSeconds),
    ...rest('workout.block.rest_after_group', block.restAfterGroupSeconds),
  ]
}
