import type { Lookup } from '@/platform/service_locator/service_locator'
import { MovementsPage } from '@/presentation/features/workout/movements/movements_page'
import { createMovementLibrary, type LibraryOf } from './movement_library'

export function buildMovements(get: Lookup, of: LibraryOf) {
  const { accountId, workspace } = of
  return (
    <MovementsPage
      accountId={accountId}
      categoryId={workspace.categoryId}
      createLibrary={() => createMovementLibrary(get, of)}
    />
  )
}
