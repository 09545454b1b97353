import type { WorkoutAiFrame, WorkoutAiResult } from '@/domain/workout/ai/workout_ai_contract'
import { JobWorker } from '@/platform/workers/job_worker'
import { readWorkoutAiAnswerJob } from './read_workout_ai_answer_job'

/** Reads answers in a worker, so that the page keeps responding whatever the user has pasted. */
export class WorkoutAiReader {
  constructor(private readonly worker = new JobWorker(startWorker)) {}

  read(answer: string, frame: WorkoutAiFrame): Promise<WorkoutAiResult> {
    return this.worker.run(readWorkoutAiAnswerJob, { answer, frame })
  }
}

function startWorker(): Worker {
  return new Worker(new URL('./workout_ai_worker.ts', import.meta.url), {
    type: 'module',
    name: 'workout_ai',
  })
}
