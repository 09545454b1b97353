import type { WorkoutAthlete } from '@/domain/workout/athletes/workout_athlete'
import { AppNavigator } from '@/platform/navigation/navigator'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { CoachingRouteBuilder } from '@/presentation/features/workout/routing/coaching_route_builder'

/** Has a coach choose one of their athletes in a sport; answers the athlete's id. */
export async function pickAthlete(
  get: Lookup,
  of: { accountId: string; categoryId: string },
): Promise<string | undefined> {
  const build = () => get(CoachingRouteBuilder).buildAthletePicker(of)
  return (await get(AppNavigator).push<WorkoutAthlete>(build))?.athleteId
}
