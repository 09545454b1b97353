import { ValidationException } from '@/core/exceptions/server_exception'
import {
  anyInteger,
  anyNumber,
  anyText,
  filledText,
  isTrue,
  type JsonReader,
  objectInEitherCase,
  orNull,
} from '@/core/json/json_reader'
import { fitsProgramBytes, fitsProgramLimits } from '@/domain/workout/programs/program_limits'
import type { ProgramRecipient } from '@/domain/workout/programs/program_recipient'
import {
  contentToSave,
  type ProgramContent,
  type WorkoutProgram,
  type WorkoutProgramStatus,
} from '@/domain/workout/programs/workout_program'
import { assignmentStatus } from '../assignments/workout_assignment_dto'
import { readProgramSessions, sessionToJson } from './program_tree_dto'

const programStatus: JsonReader<WorkoutProgramStatus> = (value, name) => {
  const status = anyText(value, name).toLowerCase()
  return status === 'active' || status === 'inactive' ? status : 'unknown'
}

/** `categoryId` replaces the program's own category, because a program belongs to a whole group of categories. */
export const readWorkoutProgram = (categoryId?: string): JsonReader<WorkoutProgram> =>
  objectInEitherCase((field) => ({
    id: field('id', anyText, ''),
    categoryId: categoryId ?? field('categoryId', anyText, ''),
    groupId: field('groupId', filledText, null),
    version: field('version', filledText, null),
    name: field('name', anyText, ''),
    description: field('description', anyText, ''),
    status: field('status', programStatus, 'unknown'),
    sessions: field('sessions', readProgramSessions, []),
    sessionCount: field('sessionCount', orNull(anyInteger), null),
    assignmentCount: field('assignmentCount', orNull(anyInteger), null) ?? 0,
    isArchived: field('isArchived', isTrue),
    isLocked: field('isLocked', isTrue),
    scheduleType: field('scheduleType', anyText, '') || 'Flexible',
    intervalDays: field('intervalDays', orNull(anyInteger), null),
    repeatWeeks: field('repeatWeeks', orNull(anyInteger), null),
    rotationCount: field('rotationCount', orNull(anyInteger), null),
  }))

/** Returns the request body to save a program. Throws if the program exceeds the service's limits. */
export function programToJson(content: ProgramContent): Record<string, unknown> {
  const { sessions, ...details } = contentToSave(content)
  if (!fitsProgramLimits(sessions)) throw new ValidationException('workout.ai.error.budget')
  const body = {
    ...details,
    description: details.description || null,
    sessions: sessions.map(sessionToJson),
    status: 'Active',
    weeklyDays: null,
  }
  if (!fitsProgramBytes(JSON.stringify(body))) throw new ValidationException('workout.ai.error.budget')
  return body
}

export const readProgramRecipient = objectInEitherCase<ProgramRecipient>((field) => ({
  assignmentId: field('assignmentId', anyText),
  athleteId: field('athleteId', anyText),
  status: field('status', assignmentStatus, 'unknown'),
  amount: field('amount', orNull(anyNumber), null),
  isSelfAssigned: field('isSelfAssigned', isTrue),
}))
