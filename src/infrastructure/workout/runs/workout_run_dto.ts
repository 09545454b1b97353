/*
 * Turns JSON about runs and start previews into typed objects. The DAO uses the same run reader
 * for the service's answers and for the state in its own rows, so a change here affects runs that
 * are already stored. Words for the status are normalised first and then looked up in a table.
 */
import {
  anyInteger,
  anyText,
  dateTime,
  filledText,
  isTrue,
  type JsonReader,
  objectInEitherCase,
  orNull,
} from '@/core/json/json_reader'
import { page } from '@/core/json/page'
import type { WorkoutRun, WorkoutSessionStatus } from '@/domain/workout/runs/workout_run'

/**
 * The keys have to be in lower case, because `sessionStatus` lowers the word before the lookup.
 */
const statuses = new Map<string, WorkoutSessionStatus>([
  ['planned', 'planned'],
  ['inprogress', 'inProgress'],
  ['in_progress', 'inProgress'],
  ['completed', 'completed'],
  ['skipped', 'skipped'],
  ['incomplete', 'incomplete'],
])

/**
 * Both `InProgress`, which the DAO writes, and `in_progress` give `inProgress`. A word that is not
 * listed gives `unknown` instead of an error, so the rest of the run can still be read.
 */
const sessionStatus: JsonReader<WorkoutSessionStatus> = (value, name) =>
  statuses.get(anyText(value, name).trim().toLowerCase()) ?? 'unknown'

/** Reads a run from the service or the database, where its row adds `syncStatus` and `syncFailure`. */
export const readWorkoutRun = objectInEitherCase<WorkoutRun>((field) => ({
  id: field('id', anyText, ''),
  assignmentId: field('assignmentId', anyText, ''),
  assignedWorkoutSessionId: field('assignedWorkoutSessionId', anyText, ''),
  status: field('status', sessionStatus, 'unknown'),
  scheduledDate: field('scheduledDate', orNull(dateTime), null),
  suggestedDate: field('suggestedDate', orNull(dateTime), null),
  startedAtUtc: field('startedAtUtc', orNull(dateTime), null),
  completedAtUtc: field('completedAtUtc', orNull(dateTime), null),
  completedStages: field('completedStages', orNull(anyInteger), null) ?? 0,
  totalStages: field('totalStages', orNull(anyInteger), null) ?? 0,
  notes: field('notes', filledText, null),
  recordedByUserId: field('recordedByUserId', filledText, null),
  isExtra: field('isExtra', isTrue),
  targetOrdinal: field('targetOrdinal', orNull(anyInteger), null),
  syncStatus: 'synced',
  syncFailure: null,
}))

export const readWorkoutRunPage = page(readWorkoutRun)

/** What the service says before a session starts. The device adds the id and the number of the run. */
export interface StartPreviewDto {
  readonly assignmentId: string
  readonly sessionId: string
  readonly warnings: readonly string[]
  readonly ordinal: number | null
  readonly suggestedDate: Date | null
  /** The day of the request, such as "2025-03-01"; added by the device. */
  readonly toldOn: string | null
}

/**
 * Never fails: anything but an array gives an empty list, and `["a", 1, null]` gives `["a"]`.
 */
const warnings: JsonReader<string[]> = (value) =>
  Array.isArray(value) ? value.filter((warning) => typeof warning === 'string') : []

/**
 * A null `ordinal` stays null here, unlike the stage counts of a run, which become 0. `toldOn` is
 * read from the same JSON as the rest, so it has to be added before reading.
 */
export const readStartPreview = objectInEitherCase<StartPreviewDto>((field) => ({
  assignmentId: field('assignmentId', anyText, ''),
  sessionId: field('sessionId', anyText, ''),
  warnings: field('warnings', warnings, []),
  ordinal: field('ordinal', orNull(anyInteger), null),
  suggestedDate: field('suggestedDate', orNull(dateTime), null),
  toldOn: field('toldOn', filledText, null),
}))
