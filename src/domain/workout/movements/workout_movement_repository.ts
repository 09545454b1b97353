import type { Result } from '@/core/errors/result'
import type { Page } from '@/core/json/page'
import type { MovementCategory, NewMovementAttachment, WorkoutMovement } from './workout_movement'

/**
 * A coach's library of movements. `categoryId` is the sports category of the workspace, `movementCategoryId` a category
 * within the library, such as "Legs". Operations that change a movement return it in its new state.
 */
export abstract class WorkoutMovementRepository {
  abstract listCategories(categoryId: string): Promise<Result<MovementCategory[]>>
  abstract createCategory(categoryId: string, name: string): Promise<Result<MovementCategory>>
  abstract renameCategory(
    categoryId: string,
    movementCategoryId: string,
    name: string,
  ): Promise<Result<MovementCategory>>
  abstract deleteCategory(categoryId: string, movementCategoryId: string): Promise<Result<void>>

  /** Pages are numbered from 1. */
  abstract list(
    categoryId: string,
    movementCategoryId: string,
    page: number,
  ): Promise<Result<Page<WorkoutMovement, number>>>
  /** Without a movement category, the movement is added to the first one. */
  abstract create(
    categoryId: string,
    movement: { name: string; movementCategoryId: string | null },
  ): Promise<Result<WorkoutMovement>>
  abstract rename(categoryId: string, movementId: string, name: string): Promise<Result<WorkoutMovement>>
  abstract delete(categoryId: string, movementId: string): Promise<Result<void>>
  /** How many programs and assignments use the movement. Each of them counts once. */
  abstract countReferences(categoryId: string, movementId: string): Promise<Result<number>>

  abstract addAttachment(
    categoryId: string,
    movementId: string,
    attachment: NewMovementAttachment,
  ): Promise<Result<WorkoutMovement>>
  abstract setPrimaryAttachment(
    categoryId: string,
    movementId: string,
    attachmentId: string,
  ): Promise<Result<WorkoutMovement>>
  /** Returns null if the attachment no longer exists. */
  abstract deleteAttachment(
    categoryId: string,
    movementId: string,
    attachmentId: string,
  ): Promise<Result<WorkoutMovement | null>>
  /** False if the movement was deleted, perhaps on another device. */
  abstract exists(categoryId: string, movementId: string): Promise<Result<boolean>>
  /** Has the service delete an uploaded file that was not attached, even if the movement no longer exists. */
  abstract discardUpload(movementId: string, fileId: string): Promise<Result<void>>
  /** Returns the access token with which an attachment is downloaded. */
  abstract getAccessToken(attachmentId: string): Promise<Result<string>>
}
