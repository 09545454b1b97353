import type { WorkoutMediaAttachment } from '../programs/program_tree'

/** An exercise of a coach's library. */
export interface WorkoutMovement {
  readonly movementId: string
  readonly name: string
  readonly createdByPersonId: string
  readonly movementCategoryId: string
  readonly attachments: readonly WorkoutMediaAttachment[]
}

/** A category within the library, such as "Legs". */
export interface MovementCategory {
  readonly id: string
  readonly name: string
  readonly orderId: number
  readonly movementCount: number
}

/** Movements that were picked from several categories. */
export interface WorkoutMovementSelection {
  readonly movements: readonly WorkoutMovement[]
  /** The names of all categories, by their ids. */
  readonly categoryNames: ReadonlyMap<string, string>
}

/** An uploaded file that is to be shown with a movement or a measurement. */
export type NewMediaAttachment = Omit<WorkoutMediaAttachment, 'id' | 'isPrimary'>

/** A `NewMediaAttachment` with `isPrimary`, because only movements have a main file. */
export type NewMovementAttachment = Omit<WorkoutMediaAttachment, 'id'>
