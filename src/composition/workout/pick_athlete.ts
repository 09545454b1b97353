import type { WorkoutAthlete } from '@/domain/workout/athletes/workout_athlete'
import { AppNavigator } from '@/platform/navigation/navigator'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { CoachingRouteBuilder } from '@/presentation/features/workout/routing/coaching_route_builder'

/** Lets a coach choose one of their athletes in a sport. Returns the athlete's id; undefined if none was chosen. */
export async function pickAthlete(
  get: Lookup,
  of: { accountId: string; categoryId: string },
): Promise<string | undefined> {
  const build = () => get(CoachingRouteBuilder).buildAthletePicker(of)
  return (await get(AppNavigator).push<WorkoutAthlete>(build))?.athleteId
}
