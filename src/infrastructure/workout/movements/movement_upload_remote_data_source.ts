import { nullWhenMissing } from '@/infrastructure/http/null_when_missing'
import type { WorkoutMovementRemoteDataSource } from './workout_movement_remote_data_source'

/** What uploads need of the service when their movement may be gone. */
export class MovementUploadRemoteDataSource {
  constructor(
    private readonly movements: Pick<WorkoutMovementRemoteDataSource, 'countReferences' | 'discardUpload'>,
  ) {}

  async hasMovement(categoryId: string, movementId: string): Promise<boolean> {
    return (await nullWhenMissing(this.movements.countReferences(categoryId, movementId))) !== null
  }

  async discard(movementId: string, fileId: string): Promise<void> {
    await nullWhenMissing(this.movements.discardUpload(movementId, fileId))
  }
}
