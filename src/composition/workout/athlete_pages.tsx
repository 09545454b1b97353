import { forAccount } from '@/core/context/account_context'
import { WorkoutAthleteRepository } from '@/domain/workout/athletes/workout_athlete'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { AthletePicker } from '@/presentation/features/workout/athletes/athlete_picker'
import { PagedCubit } from '@/presentation/shared/lists/paged_cubit'

export function buildAthletePicker(
  get: Lookup,
  { accountId, categoryId }: { accountId: string; categoryId: string },
) {
  const athletes = forAccount(accountId, get(WorkoutAthleteRepository))
  return (
    <AthletePicker
      categoryId={categoryId}
      createList={() =>
        new PagedCubit({
          query: '',
          keyOf: ({ athleteId }) => athleteId,
          fetch: (name: string, cursor) => athletes.list(categoryId, name, cursor),
        })
      }
    />
  )
}
