import type { WorkoutMovementSelection } from '../movements/workout_movement'

/**
 * What a coach gives to an assistant and gets from it. It is kept with the draft: the coach leaves for the assistant
 * meanwhile, and the phone may end this application.
 */
export interface WorkoutAiWork extends WorkoutMovementSelection {
  readonly request: string
  readonly answer: string
}

export const noAiWork: WorkoutAiWork = { request: '', answer: '', movements: [], categoryNames: new Map() }
