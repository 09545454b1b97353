import { serveJobs } from '@/platform/workers/serve_jobs'
import { readWorkoutAiAnswerJob } from './read_workout_ai_answer_job'

serveJobs([readWorkoutAiAnswerJob])
