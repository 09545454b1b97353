import type { Result } from '@/core/errors/result'
import type { Page } from '@/core/json/page'

/** Somebody whom the user coaches. Their picture and public name are in their profile. */
export interface WorkoutAthlete {
  readonly athleteId: string
  readonly categoryId: string
  readonly startedAt: Date | null
  readonly nickname: string | null
  /** The full name that was confirmed when the athlete's identity was verified; null if there is none. */
  readonly securityFullName: string | null
}

export abstract class WorkoutAthleteRepository {
  /** With a query, returns the athletes whose names match; without one, all of them. */
  abstract list(
    categoryId: string,
    query: string,
    cursor: string | null,
  ): Promise<Result<Page<WorkoutAthlete>>>
}
