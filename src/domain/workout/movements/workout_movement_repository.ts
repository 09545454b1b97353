import type { Result } from '@/core/errors/result'
import type { Page } from '@/core/json/page'
import type { MovementCategory, NewMovementAttachment, WorkoutMovement } from './workout_movement'

/**
 * The movements of a sports category. Each operation takes the category of the workspace; the movement's own
 * category is a drawer within it. What changes a movement answers it as it is then.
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
  /** Without a movement category it goes into the first one. */
  abstract create(
    categoryId: string,
    movement: { name: string; movementCategoryId: string | null },
  ): Promise<Result<WorkoutMovement>>
  abstract rename(categoryId: string, movementId: string, name: string): Promise<Result<WorkoutMovement>>
  abstract delete(categoryId: string, movementId: string): Promise<Result<void>>
  /** How many rows of programs use it. */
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
  /** Null when it was gone already. */
  abstract deleteAttachment(
    categoryId: string,
    movementId: string,
    attachmentId: string,
  ): Promise<Result<WorkoutMovement | null>>
  /** False when it was deleted, perhaps on another device. */
  abstract exists(categoryId: string, movementId: string): Promise<Result<boolean>>
  /** Frees an uploaded file that was not attached, also when the movement is gone. */
  abstract discardUpload(movementId: string, fileId: string): Promise<Result<void>>
  /** The permission to download an attachment. */
  abstract getAccessToken(attachmentId: string): Promise<Result<string>>
}
