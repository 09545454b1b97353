import type { WorkoutMovementSelection } from '../movements/workout_movement'

/**
 * A coach's request to an assistant, and the assistant's answer. Both are stored with the draft, because the phone may
 * end this application while the coach is using the assistant.
 */
export interface WorkoutAiWork extends WorkoutMovementSelection {
  readonly request: string
  readonly answer: string
}

export const noAiWork: WorkoutAiWork = { request: '', answer: '', movements: [], categoryNames: new Map() }
