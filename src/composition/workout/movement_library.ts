import { filter, map } from 'rxjs'
import { MovementUploads } from '@/application/workout/movements/movement_uploads'
import { forAccount } from '@/core/context/account_context'
import { WorkoutMovementRepository } from '@/domain/workout/movements/workout_movement_repository'
import type { UserWorkspace } from '@/domain/workspace/user_workspace'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { MovementLibraryCubit } from '@/presentation/features/workout/movements/movement_library_cubit'

export interface LibraryOf {
  accountId: string
  workspace: Pick<UserWorkspace, 'categoryId'>
}

/** Only for pages that load `workout_services` and `workout_media_services`. */
export function createMovementLibrary(
  get: Lookup,
  { accountId, workspace }: LibraryOf,
): MovementLibraryCubit {
  return new MovementLibraryCubit({
    categoryId: workspace.categoryId,
    movements: forAccount(accountId, get(WorkoutMovementRepository)),
    pauseUpload: (movementId) => get(MovementUploads).pause(accountId, movementId),
    reconcileUploads: () => get(MovementUploads).reconcile(accountId),
    changes: get(MovementUploads).changes.pipe(
      filter((change) => change.accountId === accountId && change.upload === null),
      map(({ movement }) => movement),
    ),
  })
}
