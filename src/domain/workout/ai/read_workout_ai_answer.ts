/*
 * Turns the text of an answer into a program draft, or into a list of faults with their JSON
 * paths. The text passes a first check, loses its fence and is parsed; an `AnswerReader` then
 * walks down from the program to its rows. When a value is wrong, the reader notes the fault, puts
 * a substitute in its place and goes on, so that one pass finds many faults. The draft is handed
 * out only if no fault was noted, so substitutes never leave the reader.
 */
import {
  parseWrittenJson,
  WrittenFraction,
  type WrittenJson,
  type WrittenObject,
} from '@/core/json/written_json'
import type { WorkoutMovement } from '../movements/workout_movement'
import { movementInRow, newPartId } from '../programs/new_parts'
import { loadTypes, targetTypes } from '../programs/prescription'
import { detailLimits } from '../programs/program_draft'
import { findFaultOfPastedProgram, programLimits } from '../programs/program_limits'
import type { ProgramSchedule } from '../programs/program_schedule'
import type {
  WorkoutBlock,
  WorkoutProgramSession,
  WorkoutSection,
  WorkoutSet,
  WorkoutSetRow,
} from '../programs/program_tree'
import {
  contractFields,
  contractLimits,
  isValidSchedule,
  type WorkoutAiFrame,
  type WorkoutAiIssue,
  type WorkoutAiIssueCode,
  type WorkoutAiResult,
} from './workout_ai_contract'

/** Reads an assistant's answer: returns a draft, or the faults that prevent one. No text can make it throw. */
export function readWorkoutAiAnswer(text: string, frame: WorkoutAiFrame): WorkoutAiResult {
  // This comes before the fence and the parser, so that they never see a text that it refuses.
  const fault = findFaultOfPastedProgram(text)
  if (fault) return refuse(fault)
  const json = withoutFence(text.trim())
  if (json === null) return refuse('json')
  let document: WrittenJson
  try {
    document = parseWrittenJson(json)
  } catch (error) {
    // Only a syntax error is the answer's fault. Other errors are passed on, not disguised as bad
    // JSON.
    if (error instanceof SyntaxError) return refuse('json')
    throw error
  }
  return new AnswerReader(frame).readProgram(document)
}

export const refuse = (code: WorkoutAiIssueCode, path = '$'): WorkoutAiResult => ({
  draft: null,
  issues: [{ path, code }],
})

/** Removes a Markdown fence around the whole text. Returns null if it is incomplete or not marked as JSON. */
function withoutFence(text: string): string | null {
  // Text without a fence goes to the parser as it is, which refuses it if it is not JSON.
  if (!text.startsWith('```')) return text
  const [opening] = /^```json\s*\n/i.exec(text) ?? []
  // For '```JSON \r\n{}\r\n```' the opening has 10 characters and the end 4, which leaves '{}\r';
  // JSON allows the \r as white space. If both share their only line break, the result is empty.
  return opening && text.endsWith('\n```') ? text.slice(opening.length, -4) : null
}

const mostIssues = 100
/** In characters. The name of an unknown field can be as long as the answer, so it is cut in the report. */
const longestName = 100

type Kind = keyof typeof contractFields

/** An object of the answer, with its JSON path. */
interface Part {
  readonly fields: WrittenObject
  readonly path: string
  /**
   * The position in the answer's list, counted from 0. Refused items count too.
   */
  readonly orderIndex: number
}

/**
 * Null passes only with `isNullable`. With `mayBeBlank`, white space alone is accepted and becomes
 * an empty text.
 */
interface TextRule {
  most: number
  isNullable?: boolean
  mayBeBlank?: boolean
}

interface NumberRule {
  least?: number
  most?: number
  isNullable?: boolean
}

/**
 * Serves for one answer only, because the faults and the stage limit's result stay in its fields.
 */
class AnswerReader {
  private readonly issues: WorkoutAiIssue[] = []
  private readonly schedule: ProgramSchedule
  /**
   * A map finds only ids that were offered; 'toString' would also be found on a plain object.
   */
  private readonly movements: ReadonlyMap<string, WorkoutMovement>
  /** The path of the first session with too many stages. It is reported alone, because fixing it changes the rest. */
  private tooLong: string | null = null

  constructor({ schedule, movements }: WorkoutAiFrame) {
    this.schedule = schedule
    // If two movements have the same id, the later one replaces the earlier.
    this.movements = new Map(movements.map((movement) => [movement.movementId, movement]))
  }

  readProgram(document: WrittenJson): WorkoutAiResult {
    const program = this.object(document, '$', 'program')
    if (!program) return { draft: null, issues: this.issues }
    // A version written as 1.0 arrives as a `WrittenFraction`, not as the number 1, and is
    // refused.
    if (program.fields.get('schemaVersion') !== 1) this.note('version', program, 'schemaVersion')
    if (!isValidSchedule(this.schedule)) this.note('schedule', program)
    for (const [key, value] of Object.entries(this.schedule)) {
      // A missing field equals null here; `object` has already reported that it is missing. Like
      // the version, 7.0 does not equal 7.
      if ((program.fields.get(key) ?? null) !== value) this.note('schedule', program, key)
    }
    // The fields are read in the order in which they stand here, which is also the order of their
    // faults.
    const draft = {
      name: this.text(program, 'name', { most: detailLimits.name }) ?? '',
      description:
        this.text(program, 'description', { most: detailLimits.description, mayBeBlank: true }) ?? '',
      sessions: this.children(program, 'sessions', 'session', this.session),
    }
    // This can be known only after all sessions were read. The other faults are dropped.
    if (this.tooLong) return refuse('stages', this.tooLong)
    return { draft: this.issues.length === 0 ? draft : null, issues: this.issues }
  }

  /**
   * An arrow function keeps `this` when it is handed to `children`; the same goes for `row`.
   */
  private readonly session = (session: Part): WorkoutProgramSession => {
    const { path, orderIndex } = session
    // Each session has its own sum. `count` is passed down through sections and blocks, so that
    // every set adds to it.
    let stages = 0
    const count = (more: number) => {
      stages += more
      // `??=` keeps the first session that exceeds the limit; later ones do not replace it.
      if (stages > programLimits.stagesInSession) this.tooLong ??= path
    }
    return {
      id: newPartId(),
      orderIndex,
      name: this.text(session, 'name', { most: contractLimits.name }) ?? '',
      weekOffset: this.integer(session, 'weekOffset') ?? 0,
      dayOfWeek: this.dayOfWeek(session),
      scheduleType: this.schedule.scheduleType,
      intervalDays: null,
      sections: this.children(session, 'sections', 'section', (section) => this.section(section, count)),
    }
  }

  private dayOfWeek(session: Part): number | null {
    const isWeekly = this.schedule.scheduleType === 'Weekly'
    const day = this.integer(session, 'dayOfWeek', { least: 1, most: 7, isNullable: !isWeekly })
    // This looks at the field and not at `day`, which is also null for a day out of range. A 9
    // outside of a weekly schedule therefore gets two faults.
    if (!isWeekly && !isAbsent(session, 'dayOfWeek')) this.note('schedule', session, 'dayOfWeek')
    return day
  }

  private section(section: Part, count: (stages: number) => void): WorkoutSection {
    return {
      id: newPartId(),
      orderIndex: section.orderIndex,
      name: this.text(section, 'name', { most: contractLimits.name }) ?? '',
      restAfterSectionSeconds: this.integer(section, 'restAfterSectionSeconds') ?? 0,
      blocks: this.children(section, 'blocks', 'block', (block) => this.block(block, count)),
    }
  }

  private block(block: Part, count: (stages: number) => void): WorkoutBlock {
    const name = this.text(block, 'name', { most: contractLimits.name, isNullable: true, mayBeBlank: true })
    // Kept as null if it is wrong, so that the block then adds no stages and the fault in
    // `roundsCount` is not hidden by a stage limit.
    const rounds = this.integer(block, 'roundsCount', { least: 1, most: programLimits.rounds })
    return {
      id: newPartId(),
      orderIndex: block.orderIndex,
      name,
      roundsCount: rounds ?? 1,
      restAfterRoundSeconds: this.integer(block, 'restAfterRoundSeconds') ?? 0,
      restAfterGroupSeconds: this.integer(block, 'restAfterGroupSeconds') ?? 0,
      sets: this.children(block, 'sets', 'set', (set): WorkoutSet => {
        // Rows count once for each round: 3 rounds of 2 rows add 6 stages. Rows that turn out to
        // be faulty are included.
        const rows = this.children(set, 'rows', 'row', this.row, (length) => count((rounds ?? 0) * length))
        // A row is null only if its movement was reported, so an accepted draft loses none.
        return { id: newPartId(), orderIndex: set.orderIndex, rows: rows.filter((row) => row !== null) }
      }),
    }
  }

  /**
   * An unknown movement does not end the reading early: the row's other fields are checked first,
   * so that their faults are reported as well.
   */
  private readonly row = (row: Part): WorkoutSetRow | null => {
    const id = row.fields.get('movementId')
    const movement = typeof id === 'string' ? this.movements.get(id) : undefined
    if (!movement) this.note('movement', row, 'movementId')
    const targetType = this.oneOf(row, 'targetType', targetTypes)
    const loadType = this.oneOf(row, 'loadType', loadTypes)
    const target = {
      targetValue: this.number(row, 'targetValue'),
      targetRepMin: this.integer(row, 'targetRepMin', { least: 1, isNullable: true }),
      targetRepMax: this.integer(row, 'targetRepMax', { least: 1, isNullable: true }),
    }
    // The fault is put on the type, as it concerns how the three values fit it. A value that could
    // not be read counts as null, so it can cause this fault too.
    if (!fitsTarget(targetType, target)) this.note('target', row, 'targetType')
    const loadValue = this.number(row, 'loadValue')
    const isPercentage = loadType === 'percentage1rm' || loadType === 'bodyweight_percentage'
    // A percentage needs a value: null fails here, although `number` accepts it. So does 0, which
    // is a valid load of other types.
    if (isPercentage && !isWithin(loadValue, contractLimits.percentage)) {
      this.note('percentage', row, 'loadValue')
    }
    const prescription = {
      targetType,
      ...target,
      loadType,
      loadValue,
      targetRpe: this.number(row, 'targetRpe', contractLimits.targetRpe),
      targetRir: this.number(row, 'targetRir', contractLimits.targetRir),
      restSeconds: this.integer(row, 'restSeconds', { isNullable: true }),
      notes: this.text(row, 'notes', { most: contractLimits.notes, isNullable: true, mayBeBlank: true }),
    }
    if (!movement) return null
    return { id: newPartId(), orderIndex: row.orderIndex, ...movementInRow(movement), ...prescription }
  }

  private note(code: WorkoutAiIssueCode, { path }: Pick<Part, 'path'>, field?: string): void {
    // Further faults are dropped silently, but reading goes on. The stage limit does not depend on
    // this list and is still noticed.
    if (this.issues.length === mostIssues) return
    this.issues.push({ path: field === undefined ? path : `${path}.${field}`, code })
  }

  private object(value: WrittenJson, path: string, kind: Kind, orderIndex = 0): Part | null {
    if (!(value instanceof Map)) {
      this.note('object', { path })
      return null
    }
    const part = { fields: value, path, orderIndex }
    const known: readonly string[] = contractFields[kind]
    for (const name of value.keys()) {
      if (!known.includes(name)) this.note('unknown', part, inOneLine(name))
    }
    // Every field of the contract must be written, even if it may be null. Whether null is allowed
    // is decided where the value is read.
    for (const name of known) if (!value.has(name)) this.note('required', part, name)
    return part
  }

  private children<T>(
    parent: Part,
    field: string,
    kind: Kind,
    read: (part: Part) => T,
    count: (length: number) => void = () => {},
  ): T[] {
    const items = parent.fields.get(field)
    if (!Array.isArray(items) || items.length === 0 || items.length > programLimits.children) {
      this.note('children', parent, field)
      return []
    }
    // Called before the items are read, with the length of the whole list.
    count(items.length)
    return items.flatMap((item, index) => {
      const part = this.object(item, `${parent.path}.${field}[${index}]`, kind, index)
      // Items that are no objects are left out, which `object` has reported by then.
      return part ? [read(part)] : []
    })
  }

  /** Returns the text trimmed. The limit applies to its length before that. */
  private text(part: Part, field: string, { most, isNullable, mayBeBlank }: TextRule): string | null {
    if (isNullable && isAbsent(part, field)) return null
    const value = part.fields.get(field)
    // A blank text is empty once trimmed and so counts as missing, unless `mayBeBlank` is set.
    if (typeof value === 'string' && value.length <= most && (mayBeBlank || value.trim())) return value.trim()
    this.note('text', part, field)
    return null
  }

  private integer(
    part: Part,
    field: string,
    { least = 0, most = contractLimits.integer, isNullable = false }: NumberRule = {},
  ): number | null {
    if (isNullable && isAbsent(part, field)) return null
    const value = part.fields.get(field)
    // Fractions are objects of the parser and not plain numbers, so this check refuses them, even
    // 7.0.
    if (typeof value === 'number' && isWithin(value, [least, most])) return value
    this.note('integer', part, field)
    return null
  }

  private number(
    part: Part,
    field: string,
    range: readonly [number, number] = [0, contractLimits.number],
  ): number | null {
    // Unlike in `integer`, null is always accepted; callers that need a value check for it
    // themselves.
    if (isAbsent(part, field)) return null
    const written = part.fields.get(field)
    const value = written instanceof WrittenFraction ? written.value : written
    // The upper limit also stops 1e999, which is too large for a finite number.
    if (typeof value === 'number' && isWithin(value, range)) return value
    this.note('number', part, field)
    return null
  }

  private oneOf(part: Part, field: string, types: readonly string[]): string {
    const value = part.fields.get(field)
    if (typeof value === 'string' && types.includes(value)) return value
    this.note('enum', part, field)
    // The empty type lets the reader go on. `fitsTarget` treats it like 'reps', so a row with a
    // value of 10 gets no second fault.
    return ''
  }
}

const isAbsent = ({ fields }: Part, field: string): boolean => (fields.get(field) ?? null) === null

/**
 * Both ends are included, and null is never within a range.
 */
const isWithin = (value: number | null, [least, most]: readonly [number, number]): boolean =>
  value !== null && value >= least && value <= most

/** Cuts a long name and removes its line breaks, because the report has one line for each fault. */
const inOneLine = (name: string): string =>
  (name.length > longestName ? `${name.slice(0, longestName)}…` : name).replace(/\s+/g, ' ')

type Target = Pick<WorkoutSetRow, 'targetValue' | 'targetRepMin' | 'targetRepMax'>

/**
 * A range needs both ends and no value, and its ends may be equal: 6 to 6 fits, 8 to 6 does not.
 * 'amrap' takes no numbers at all. Other types need a value above 0 and no range.
 */
function fitsTarget(type: string, { targetValue, targetRepMin, targetRepMax }: Target): boolean {
  if (type === 'repRange') {
    return (
      targetValue === null && targetRepMin !== null && targetRepMax !== null && targetRepMin <= targetRepMax
    )
  }
  const hasValue = type === 'amrap' ? targetValue === null : targetValue !== null && targetValue > 0
  return hasValue && targetRepMin === null && targetRepMax === null
}
