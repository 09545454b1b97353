import type { FileType } from '@/domain/media/file_type'

/**
 * A program is a tree: sessions contain sections, sections blocks, blocks sets, and sets rows. Drafts, saved programs,
 * the copies of athletes, samples and demonstrations all use it. Within a session, the parts are done in the order of
 * their lists.
 */
export interface WorkoutProgramSession extends ProgramPart {
  readonly name: string
  readonly weekOffset: number
  /** 1 is Sunday, 7 is Saturday. Saved only for weekly programs. */
  readonly dayOfWeek: number | null
  readonly scheduleType: string
  readonly intervalDays: number | null
  readonly sections: readonly WorkoutSection[]
}

/** What sessions, sections, blocks, sets and rows have in common. */
export interface ProgramPart {
  readonly id: string
  readonly orderIndex: number
}

/** A part of a session, such as the warm-up. */
export interface WorkoutSection extends ProgramPart {
  readonly name: string
  readonly restAfterSectionSeconds: number
  readonly blocks: readonly WorkoutBlock[]
}

/** Sets that are done together in rounds: a single one, a superset or a circuit. Users know a block as a "group". */
export interface WorkoutBlock extends ProgramPart {
  readonly name: string | null
  readonly roundsCount: number
  /** After each round but the last. */
  readonly restAfterRoundSeconds: number
  readonly restAfterGroupSeconds: number
  readonly sets: readonly WorkoutSet[]
}

export interface WorkoutSet extends ProgramPart {
  readonly rows: readonly WorkoutSetRow[]
}

/** One movement with its target and load: see `prescription.ts`. */
export interface WorkoutSetRow extends ProgramPart {
  readonly movementId: string
  readonly movementName: string
  readonly attachments: readonly WorkoutMediaAttachment[]
  readonly targetType: string
  readonly targetValue: number | null
  readonly targetRepMin: number | null
  readonly targetRepMax: number | null
  readonly loadType: string
  readonly loadValue: number | null
  readonly targetRpe: number | null
  readonly targetRir: number | null
  readonly restSeconds: number | null
  readonly notes: string | null
}

/** A picture or video of a movement or measurement. Files of other types are kept, but not shown. */
export interface WorkoutMediaAttachment {
  readonly id: string
  readonly fileId: string
  readonly fileType: FileType
  readonly fileName: string
  readonly displayName: string
  readonly mimeType: string | null
  readonly isPrimary: boolean
  readonly thumbnailFileId: string | null
  readonly thumbnailFileName: string | null
  readonly thumbnailSize: number | null
  readonly blurHash: string
  /** 0 when unknown. */
  readonly width: number
  readonly height: number
}

/** All rows of a session, each of them once, whatever the number of rounds. */
export function rowsOf(session: WorkoutProgramSession): WorkoutSetRow[] {
  return session.sections.flatMap(({ blocks }) => rowsIn(blocks))
}

export function rowsIn(blocks: readonly WorkoutBlock[]): WorkoutSetRow[] {
  return blocks.flatMap(({ sets }) => sets.flatMap(({ rows }) => rows))
}

export function countMovements(rows: readonly WorkoutSetRow[]): number {
  return new Set(rows.map(({ movementId }) => movementId)).size
}

/** How many stages the athlete goes through: each row counts once in each round. */
export function stageCount(session: WorkoutProgramSession): number {
  const blocks = session.sections.flatMap((section) => section.blocks)
  return blocks.reduce((sum, block) => sum + stagesInBlock(block), 0)
}

export function stagesInBlock({ roundsCount, sets }: WorkoutBlock): number {
  return Math.max(0, roundsCount) * sets.reduce((sum, { rows }) => sum + rows.length, 0)
}

/** Fields that the coach does not write: the ids of parts, and the names and files of movements. */
const notWritten: ReadonlySet<string> = new Set(['id', 'movementName', 'attachments'])

/** Returns parts as JSON, without the fields in `notWritten`. */
export function writtenJson(parts: unknown): string {
  return JSON.stringify(parts, (key, value) => (notWritten.has(key) ? undefined : value))
}
