import { hashText } from '@/core/formats/hash_text'
import { normalizeNumericInput } from '@/core/formats/numeric_input'
import type { TextKey } from '@/core/texts/text_table'
import { newPartId } from './new_parts'
import { copySession } from './program_edits'
import { fitsProgramLimits } from './program_limits'
import { usedSchedule } from './program_schedule'
import { type ProgramPart, type WorkoutProgramSession, writtenJson } from './program_tree'
import { contentToSave, type ProgramContent, type WorkoutProgram } from './workout_program'
import type { ReadProgram } from './workout_program_repository'

/** The saved program on which a draft is based, as it was read. */
export interface DraftBasis extends ReadProgram {
  readonly name: string
  /** Hashes of the contents that were read or sent from here. Any other content was written elsewhere. */
  readonly known: readonly string[]
}

/**
 * A program that a coach is writing, as it is in the form: the numbers of its schedule are the texts that were typed.
 */
export interface ProgramDraft {
  /** The saved program that the draft changes; null for a new program. */
  readonly program: DraftBasis | null
  readonly name: string
  readonly description: string
  /** Empty until one is chosen. */
  readonly scheduleType: string
  readonly intervalDays: string
  readonly repeatWeeks: string
  readonly rotationCount: string
  readonly sessions: readonly WorkoutProgramSession[]
}

export const emptyDraft: ProgramDraft = {
  program: null,
  name: '',
  description: '',
  scheduleType: '',
  intervalDays: '',
  repeatWeeks: '',
  rotationCount: '',
  sessions: [],
}

export function draftOf(program: WorkoutProgram): ProgramDraft {
  const { name, description, scheduleType, sessions } = program
  return {
    program: basisOf(program),
    name,
    description,
    scheduleType,
    intervalDays: String(program.intervalDays ?? ''),
    repeatWeeks: String(program.repeatWeeks ?? ''),
    rotationCount: String(program.rotationCount ?? ''),
    sessions: withOwnIds(sessions),
  }
}

const basisOf = (program: WorkoutProgram, known: readonly string[] = []): DraftBasis => {
  const { id, version, name } = program
  return { id, version, name, known: [...new Set([...known, markOf(program)])] }
}

/** Bases the draft on the program as it is now. Saving the draft then replaces changes that were made elsewhere. */
export const draftOnTopOf = (saved: WorkoutProgram, draft: ProgramDraft): ProgramDraft => ({
  ...draft,
  program: basisOf(saved, draft.program?.known),
})

/**
 * Like `draftOnTopOf`, but returns null if the program was changed elsewhere. If only its name was changed, the draft
 * gets the new name, unless the coach has changed the name here, too.
 */
export function rebaseDraft(saved: WorkoutProgram, draft: ProgramDraft): ProgramDraft | null {
  const { known = [], name = '', version = null } = draft.program ?? {}
  const isAsRead = version !== null && version === saved.version
  if (isAsRead || known.includes(markOf(saved))) return draftOnTopOf(saved, draft)
  const isRenamed = draft.name === name && known.includes(markOf({ ...saved, name }))
  return isRenamed ? draftOnTopOf(saved, { ...draft, name: saved.name }) : null
}

/** Adds the draft's content to `known` before it is sent, so that it is recognised even if the answer is lost. */
export const knowingItself = (draft: ProgramDraft): ProgramDraft => {
  const { program } = draft
  if (!program) return draft
  const known = [...new Set([...program.known, markOf(contentOf(draft))])]
  return { ...draft, program: { ...program, known } }
}

export const contentOf = (draft: ProgramDraft): ProgramContent => ({
  name: draft.name,
  description: draft.description,
  scheduleType: draft.scheduleType,
  intervalDays: readWhole(draft.intervalDays),
  repeatWeeks: readWhole(draft.repeatWeeks),
  rotationCount: readWhole(draft.rotationCount),
  sessions: draft.sessions,
})

/** Reads a whole number without a sign, in Latin, Persian or Arabic digits. Returns null for anything else. */
export function readWhole(text: string): number | null {
  const digits = normalizeNumericInput(text).trim()
  return /^\d+$/.test(digits) ? Number(digits) : null
}

/** Gives all parts new ids if some are missing or not unique, because edits find parts by their ids. */
function withOwnIds(sessions: readonly WorkoutProgramSession[]): readonly WorkoutProgramSession[] {
  const ids = new Set<string>([''])
  const isOwn = ({ id }: ProgramPart) => !ids.has(id) && ids.add(id) !== undefined
  const areOwn = sessions.every(
    (session) =>
      isOwn(session) &&
      session.sections.every(
        (section) =>
          isOwn(section) &&
          section.blocks.every(
            (block) => isOwn(block) && block.sets.every((set) => isOwn(set) && set.rows.every(isOwn)),
          ),
      ),
  )
  return areOwn ? sessions : sessions.map((session) => copySession(session, newPartId))
}

/** Whether two programs have the same content. Ids are ignored, because the service may give parts new ones. */
export const haveSameContent = (one: ProgramContent, other: ProgramContent): boolean =>
  written(one) === written(other)

const markOf = (content: ProgramContent): string => hashText(written(content))

/**
 * Returns the content as JSON, to be compared. Fields are sorted, because the service and forms order them differently.
 */
function written(content: ProgramContent): string {
  const { name, description, sessions, ...schedule } = contentToSave(content)
  const parts = JSON.parse(writtenJson([name, description, usedSchedule(schedule), sessions]))
  return JSON.stringify(parts, (_, value) =>
    value instanceof Object && !Array.isArray(value)
      ? Object.fromEntries(Object.entries(value).toSorted(([one], [other]) => (one < other ? -1 : 1)))
      : value,
  )
}

const within = (text: string, most: number, fault: TextKey): TextKey | null => {
  const value = readWhole(text)
  return value !== null && value >= 1 && value <= most ? null : fault
}

export const detailLimits = { name: 50, description: 1000, weeks: 520, number: 2 ** 31 - 1 } as const

/** Each function checks a field of the details, and returns the key of an error message or null. */
export const detailFaults = {
  name: (text: string): TextKey | null => {
    if (text.trim() === '') return 'workout.program.name_required'
    return text.length > detailLimits.name ? 'workout.program.name_too_long' : null
  },
  description: (text: string): TextKey | null =>
    text.length > detailLimits.description ? 'workout.program.description_too_long' : null,
  scheduleType: (type: string): TextKey | null => (type ? null : 'workout.program.schedule_required'),
  repeatWeeks: (text: string) => within(text, detailLimits.weeks, 'workout.program.repeat_weeks_invalid'),
  intervalDays: (text: string) => within(text, detailLimits.number, 'workout.program.interval_days_invalid'),
  rotationCount: (text: string) =>
    within(text, detailLimits.number, 'workout.program.rotation_count_invalid'),
}

/** The number fields that each type of schedule uses. */
export const scheduleNumbers: Readonly<
  Record<string, readonly ('intervalDays' | 'repeatWeeks' | 'rotationCount')[]>
> = { Weekly: ['repeatWeeks'], Interval: ['intervalDays', 'repeatWeeks'], Rotating: ['rotationCount'] }

/** Why a draft cannot be saved. */
export interface DraftFault {
  readonly message: TextKey
  /** Where the fault can be fixed: in the details, or in the part to which these ids lead. Null stands for anywhere. */
  readonly place: 'details' | readonly string[] | null
}

export function findDraftFault(draft: ProgramDraft): DraftFault | null {
  const details = findDetailsFault(draft)
  if (details) return { message: details, place: 'details' }
  if (!fitsProgramLimits(draft.sessions)) return { message: 'workout.ai.error.budget', place: null }
  return findSessionsFault(draft)
}

export function findDetailsFault(
  draft: ProgramDraft,
  { mayBeUnnamed = false }: { mayBeUnnamed?: boolean } = {},
): TextKey | null {
  const numbers = scheduleNumbers[draft.scheduleType] ?? []
  return (
    (mayBeUnnamed && !draft.name.trim() ? null : detailFaults.name(draft.name)) ??
    detailFaults.description(draft.description) ??
    detailFaults.scheduleType(draft.scheduleType) ??
    numbers.map((field) => detailFaults[field](draft[field])).find((fault) => fault !== null) ??
    null
  )
}

function findSessionsFault({ sessions, scheduleType }: ProgramDraft): DraftFault | null {
  const fault = (message: TextKey, ...place: string[]): DraftFault => ({ message, place })
  if (sessions.length === 0) return fault('workout.program.sessions_required')
  for (const { id, name, dayOfWeek, sections } of sessions) {
    if (!name.trim()) return fault('workout.program.session_name_required')
    if (scheduleType === 'Weekly' && dayOfWeek === null) return fault('workout.program.session_day_required')
    if (sections.length === 0) return fault('workout.program.session_section_required', id)
    for (const section of sections) {
      if (!section.name.trim()) return fault('workout.program.section_name_required', id)
      const path = [id, section.id]
      if (section.blocks.length === 0) return fault('workout.program.section_group_required', ...path)
      for (const block of section.blocks) {
        if (block.sets.length === 0)
          return fault('workout.program.group_movement_required', ...path, block.id)
        if (block.sets.some(({ rows }) => rows.length === 0)) {
          return fault('workout.program.movement_set_required', ...path, block.id)
        }
      }
    }
  }
  return null
}
