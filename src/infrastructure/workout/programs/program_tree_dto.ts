import {
  anyInteger,
  anyNumber,
  anyText,
  filledText,
  isTrue,
  type JsonReader,
  looseList,
  objectInEitherCase,
  orNull,
} from '@/core/json/json_reader'
import { type FileType, fileTypeFromValue, isFileType } from '@/domain/media/file_type'
import { numbered } from '@/domain/workout/programs/program_edits'
import { programLimits } from '@/domain/workout/programs/program_limits'
import {
  type ProgramPart,
  stageCount,
  type WorkoutBlock,
  type WorkoutMediaAttachment,
  type WorkoutProgramSession,
  type WorkoutSection,
  type WorkoutSet,
  type WorkoutSetRow,
} from '@/domain/workout/programs/program_tree'

// A program is refused if a number that it needs is unreadable: without the damaged part, it would be a different one.

/** Sorts and numbers the parts, because they come in any order, and with gaps in their numbers. */
const inOrder =
  <T extends ProgramPart>(read: JsonReader<T>): JsonReader<readonly T[]> =>
  (value, name) =>
    numbered(looseList(read)(value, name).sort((one, other) => one.orderIndex - other.orderIndex))

/** Reads a number, or a stored name. An unknown type does not make the program or movement unreadable. */
const fileType: JsonReader<FileType> = (value) => {
  if (isFileType(value)) return value
  const number = orNull(anyInteger)(value)
  return number !== null && number >= 0 && number <= 4 ? fileTypeFromValue(number) : 'unknown'
}

export const readAttachment = objectInEitherCase<WorkoutMediaAttachment>((field) => ({
  id: field('id', anyText, ''),
  fileId: field('fileId', anyText, ''),
  fileType: field('fileType', fileType, 'unknown'),
  fileName: field('fileName', anyText, ''),
  displayName: field('displayName', anyText, ''),
  mimeType: field('mimeType', filledText, null),
  isPrimary: field('isPrimary', isTrue),
  thumbnailFileId: field('thumbnailFileId', filledText, null),
  thumbnailFileName: field('thumbnailFileName', filledText, null),
  thumbnailSize: field('thumbnailSize', orNull(anyInteger), null),
  blurHash: field('blurHash', anyText, ''),
  width: field('width', orNull(anyNumber), null) ?? 0,
  height: field('height', orNull(anyNumber), null) ?? 0,
}))

const loadTypeNames = new Map([
  ['fixedweight', 'fixed'],
  ['bodyweightpercentage', 'bodyweight_percentage'],
])

const loadType: JsonReader<string> = (value, name) => {
  const type = anyText(value, name).toLowerCase()
  return loadTypeNames.get(type) ?? type
}

const readRow = objectInEitherCase<WorkoutSetRow>((field) => ({
  id: field('id', anyText, ''),
  orderIndex: field('orderIndex', anyInteger, 0),
  movementId: field('movementId', anyText, ''),
  movementName: field('movementName', anyText, ''),
  attachments: field('attachments', looseList(readAttachment), []),
  targetType: field('targetType', anyText, 'reps'),
  targetValue: field('targetValue', orNull(anyNumber), null),
  targetRepMin: field('targetRepMin', orNull(anyInteger), null),
  targetRepMax: field('targetRepMax', orNull(anyInteger), null),
  loadType: field('loadType', loadType, 'none'),
  loadValue: field('loadValue', orNull(anyNumber), null),
  targetRpe: field('targetRpe', orNull(anyNumber), null),
  targetRir: field('targetRir', orNull(anyNumber), null),
  restSeconds: field('restSeconds', orNull(anyInteger), null),
  notes: field('notes', filledText, null),
}))

const readSet = objectInEitherCase<WorkoutSet>((field) => ({
  id: field('id', anyText, ''),
  orderIndex: field('orderIndex', anyInteger, 0),
  rows: field('rows', inOrder(readRow), []),
}))

const readBlock = objectInEitherCase<WorkoutBlock>((field) => ({
  id: field('id', anyText, ''),
  orderIndex: field('orderIndex', anyInteger, 0),
  name: field('name', filledText, null),
  roundsCount: field('roundsCount', anyInteger, 0),
  restAfterRoundSeconds: field('restAfterRoundSeconds', anyInteger, 0),
  restAfterGroupSeconds: field('restAfterGroupSeconds', anyInteger, 0),
  sets: field('sets', inOrder(readSet), []),
}))

const readSection = objectInEitherCase<WorkoutSection>((field) => ({
  id: field('id', anyText, ''),
  name: field('name', anyText, ''),
  orderIndex: field('orderIndex', anyInteger, 0),
  restAfterSectionSeconds: field('restAfterSectionSeconds', anyInteger, 0),
  blocks: field('blocks', inOrder(readBlock), []),
}))

export const readProgramSession = objectInEitherCase<WorkoutProgramSession>((field) => ({
  id: field('id', anyText, ''),
  name: field('name', anyText, ''),
  orderIndex: field('orderIndex', anyInteger, 0),
  weekOffset: field('weekOffset', anyInteger, 0),
  dayOfWeek: field('dayOfWeek', orNull(anyInteger), null),
  scheduleType: field('scheduleType', anyText, 'Flexible'),
  intervalDays: field('intervalDays', orNull(anyInteger), null),
  sections: field('sections', inOrder(readSection), []),
}))

export const readProgramSessions = inOrder(readProgramSession)

const readName = objectInEitherCase((field) => field('name', anyText, ''))

/** For athletes: unreadable sessions are left out and named, so that all others can be trained. */
export const readSessionsApart: JsonReader<{
  sessions: WorkoutProgramSession[]
  unreadableSessions: string[]
}> = (value, name) => {
  const all = looseList((json) => {
    const session = orNull(readProgramSession)(json)
    // A session with far too many stages would use up all memory.
    const isPossible = session && stageCount(session) <= programLimits.stagesInSession
    return isPossible ? session : readName(json)
  })(value, name)
  return {
    sessions: all
      .filter((one) => typeof one !== 'string')
      .sort((one, other) => one.orderIndex - other.orderIndex),
    unreadableSessions: all.filter((one) => typeof one === 'string'),
  }
}

/** Returns what is sent of a session: without the ids of its parts, and without names and files of movements. */
export function sessionToJson({ sections, id: _, ...session }: WorkoutProgramSession) {
  return {
    ...session,
    sections: sections.map(({ blocks, id: _, ...section }) => ({
      ...section,
      blocks: blocks.map(({ sets, id: _, ...block }) => ({
        ...block,
        sets: sets.map(({ orderIndex, rows }) => ({
          orderIndex,
          rows: rows.map(({ id: _, movementName: _name, attachments: _files, ...row }) => row),
        })),
      })),
    })),
  }
}
