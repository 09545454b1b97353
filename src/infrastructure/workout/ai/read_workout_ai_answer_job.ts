import { ValidationException } from '@/core/exceptions/server_exception'
import { readWorkoutAiAnswer, refuse } from '@/domain/workout/ai/read_workout_ai_answer'
import type { WorkoutAiFrame, WorkoutAiResult } from '@/domain/workout/ai/workout_ai_contract'
import { defineJob } from '@/platform/workers/job'
import { programToJson } from '../programs/workout_program_dto'

interface AnswerMessage {
  readonly answer: string
  readonly frame: WorkoutAiFrame
}

export const readWorkoutAiAnswerJob = defineJob(
  'read_workout_ai_answer',
  ({ answer, frame }: AnswerMessage): WorkoutAiResult => {
    const result = readWorkoutAiAnswer(answer, frame)
    return result.draft && !canBeSaved({ ...frame.schedule, ...result.draft }) ? refuse('budget') : result
  },
)

/**
 * Whether the draft fits the limits for saving a program. The request to save it can be longer than the answer, because
 * it also numbers the parts.
 */
function canBeSaved(content: Parameters<typeof programToJson>[0]): boolean {
  try {
    programToJson(content)
    return true
  } catch (error) {
    if (error instanceof ValidationException) return false
    throw error
  }
}
