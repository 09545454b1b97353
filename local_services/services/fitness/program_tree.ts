/*
 * Defines the parts of a training program, from the row up to the session, and reads, checks,
 * copies and counts them. The readers are composed from the innermost part outwards, and the types
 * are derived from them, so a field added to a reader reaches the types too. A reader sees one
 * part at a time; checkProgram then tests what depends on several parts, such as the schedule and
 * the total size. identify does no checks, so checkProgram has to run before it on anything that a
 * client has sent.
 */
import { randomUUID } from 'node:crypto'
import {
  FieldError,
  fields,
  list,
  nothing,
  nullable,
  numberOf,
  oneOf,
  textOf,
  uuid,
  wholeOf,
} from '../../frame/fields.ts'
import { Refusal } from '../../frame/refusal.ts'

// A program is a tree of sessions, sections, blocks, sets and rows. Clients send it without ids. The service gives an
// id to each part, and new ones to the parts of the copy that an assignment gets.

const mostRows = 10_000
/**
 * Counts the parts of the whole program, including the program itself, whereas mostRows limits the
 * stages of a single session.
 */
const mostParts = 2_000

const targetTypes = ['reps', 'repRange', 'time', 'distance', 'calories', 'amrap', 'emom'] as const
const loadTypes = [
  'none',
  'fixed',
  'percentage1rm',
  'bodyweight',
  'bodyweight_percentage',
  'assisted',
] as const

/**
 * Checks each value by itself. Rules that connect several values are in readRow, which is the
 * reader to use.
 */
const readAnyRow = fields({
  orderIndex: wholeOf(0),
  movementId: uuid,
  targetType: oneOf(...targetTypes),
  targetValue: nullable(numberOf(0.001)),
  targetRepMin: nullable(wholeOf(1)),
  targetRepMax: nullable(wholeOf(1)),
  loadType: oneOf(...loadTypes),
  loadValue: nullable(numberOf(0)),
  targetRpe: nullable(numberOf(1, 10)),
  targetRir: nullable(numberOf(0, 10)),
  restSeconds: nullable(wholeOf(0)),
  notes: nullable(textOf(0, 700)),
})

/** Values that this type of target does not use must be null, because no screen would show them. */
const readRow: typeof readAnyRow = (value, name) => {
  const row = readAnyRow(value, name)
  const { targetType, targetValue, targetRepMin, targetRepMax } = row
  const isRange = targetType === 'repRange'
  // A bound must be set exactly when the type is repRange. A repRange of 8 and null fails on the
  // second bound, and reps with 8 and null fails on the first.
  if ((targetRepMin !== null) !== isRange || (targetRepMax !== null) !== isRange) {
    throw new FieldError(`${name} must have two repetition bounds for repRange, and null for all others`)
  }
  // Equal bounds, such as 8 and 8, are allowed. For the other types both bounds are null here, and
  // 0 > 0 lets them pass.
  if ((targetRepMin ?? 0) > (targetRepMax ?? 0)) throw new FieldError(`${name} has its bounds reversed`)
  if ((targetValue === null) !== (isRange || targetType === 'amrap')) {
    throw new FieldError(`${name}.targetValue must be null for repRange and amrap, and set for all others`)
  }
  return row
}

const readSet = fields({ orderIndex: wholeOf(0), rows: list(readRow) })

const readBlock = fields({
  orderIndex: wholeOf(0),
  name: nullable(textOf(0, 200)),
  roundsCount: wholeOf(1),
  restAfterRoundSeconds: wholeOf(0),
  restAfterGroupSeconds: wholeOf(0),
  sets: list(readSet),
})

const readSection = fields({
  name: textOf(1, 200),
  orderIndex: wholeOf(0),
  restAfterSectionSeconds: wholeOf(0),
  blocks: list(readBlock),
})

/**
 * Programs and their sessions share these names, so checkProgram can compare the two directly.
 */
const scheduleTypes = ['Flexible', 'Weekly', 'Interval', 'Rotating'] as const

const readSession = fields({
  name: textOf(1, 200),
  orderIndex: wholeOf(0),
  weekOffset: wholeOf(0),
  dayOfWeek: nullable(wholeOf(1, 7)),
  scheduleType: oneOf(...scheduleTypes),
  intervalDays: nullable(wholeOf(1)),
  sections: list(readSection),
})

type GivenRow = ReturnType<typeof readRow>
type GivenSet = ReturnType<typeof readSet>
type GivenBlock = ReturnType<typeof readBlock>
type GivenSection = ReturnType<typeof readSection>
export type GivenSession = ReturnType<typeof readSession>

/**
 * From here on the types describe the stored form. Omit takes out the list of children first, so
 * that the new list, whose entries have ids, replaces it instead of being merged with it.
 */
export type Row = GivenRow & { id: string }
export type WorkoutSet = Omit<GivenSet, 'rows'> & { id: string; rows: Row[] }
export type Block = Omit<GivenBlock, 'sets'> & { id: string; sets: WorkoutSet[] }
export type Section = Omit<GivenSection, 'blocks'> & { id: string; blocks: Block[] }
export type Session = Omit<GivenSession, 'sections'> & { id: string; sections: Section[] }

/** How often and on which days the sessions come. */
export interface Schedule {
  scheduleType: (typeof scheduleTypes)[number]
  /**
   * Set for 'Interval', null for the other types.
   */
  intervalDays: number | null
  /**
   * Set for 'Weekly' and 'Interval', null for the other types.
   */
  repeatWeeks: number | null
  /**
   * Set for 'Rotating', null for the other types.
   */
  rotationCount: number | null
}

/** The fields of a request that describe the content and the schedule of a program. */
export const programFields = {
  name: textOf(1, 50),
  description: nullable(textOf(0, 1000)),
  sessions: list(readSession),
  status: oneOf('Active'),
  scheduleType: oneOf(...scheduleTypes),
  intervalDays: nullable(wholeOf(1)),
  weeklyDays: nothing,
  repeatWeeks: nullable(wholeOf(1, 520)),
  rotationCount: nullable(wholeOf(1)),
}

/**
 * Throws at the first broken rule and returns nothing. It changes nothing either, so a refused
 * program leaves no trace.
 */
export function checkProgram({ sessions, ...schedule }: Schedule & { sessions: GivenSession[] }) {
  const { scheduleType, intervalDays, repeatWeeks, rotationCount } = schedule
  const isWeekly = scheduleType === 'Weekly'
  const isInterval = scheduleType === 'Interval'
  // Each comparison fails both for a missing value and for a superfluous one. A weekly program
  // passes with repeatWeeks 8, null for intervalDays and rotationCount, and a dayOfWeek in each
  // session. If one of its sessions has no day, or is of type 'Flexible', the whole program is
  // refused.
  const fits =
    (intervalDays !== null) === isInterval &&
    (repeatWeeks !== null) === (isWeekly || isInterval) &&
    (rotationCount !== null) === (scheduleType === 'Rotating') &&
    sessions.every(
      (session) => session.scheduleType === scheduleType && (session.dayOfWeek !== null) === isWeekly,
    )
  if (!fits) throw new Refusal('workout.program.schedule_invalid')

  // Counts the program and its sessions; children adds the levels below. Two sessions that each
  // have one section, one block, one set and three rows give 3 + 2 + 2 + 2 + 6 = 15.
  let parts = 1 + sessions.length
  // Has to be called on a list before the loop enters it, so that an oversized tree is refused
  // before its deeper levels are walked. A list of exactly 100 and a total of exactly 2,000 still
  // pass.
  const children = (all: unknown[]) => {
    parts += all.length
    if (all.length === 0) throw new FieldError('every part of a program must have parts of its own')
    if (all.length > 100 || parts > mostParts) throw new Refusal('workout.ai.error.budget')
  }
  // The schedule check above accepts an empty list, because every() is true for it, so this case
  // needs its own test.
  if (sessions.length === 0) throw new FieldError('a program must have a session')
  for (const session of sessions) {
    children(session.sections)
    for (const section of session.sections) {
      children(section.blocks)
      for (const block of section.blocks) {
        children(block.sets)
        for (const set of block.sets) children(set.rows)
        if (block.roundsCount > 100) throw new Refusal('workout.ai.error.budget')
      }
    }
    // Rounds multiply the rows, which the count of parts does not show. A block of 5 sets with 40
    // rows each has 200 rows; at 100 rounds that makes 20,000 stages, twice the limit, with little
    // more than 200 parts.
    if (stagesOf(session) > mostRows) throw new Refusal('workout.ai.error.budget')
  }
}

/** A copy in which every part has a new id. */
export const identify = (sessions: GivenSession[]): Session[] =>
  sessions.map((session) => ({
    ...session,
    id: randomUUID(),
    sections: session.sections.map((section) => ({
      ...section,
      id: randomUUID(),
      blocks: section.blocks.map((block) => ({
        ...block,
        id: randomUUID(),
        sets: block.sets.map((set) => ({
          ...set,
          id: randomUUID(),
          rows: set.rows.map((row) => ({ ...row, id: randomUUID() })),
        })),
      })),
    })),
  }))

/**
 * Keeps the order of the tree. Stored sessions can be passed as well, since they differ from given
 * ones just by their additional ids.
 */
export const rowsOf = (sessions: GivenSession[]): GivenRow[] =>
  sessions
    .flatMap(({ sections }) => sections)
    .flatMap(({ blocks }) => blocks)
    .flatMap(({ sets }) => sets)
    .flatMap(({ rows }) => rows)

/** The number of stages in a whole session: each row counts once in each round. */
export const stagesOf = ({ sections }: GivenSession): number =>
  sections
    .flatMap(({ blocks }) => blocks)
    .reduce((sum, { roundsCount, sets }) => sum + roundsCount * sets.flatMap(({ rows }) => rows).length, 0)
