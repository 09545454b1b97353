import type { Result } from '@/core/errors/result'
import type { Page } from '@/core/json/page'

/** Somebody whom the user coaches. Their picture and name come with their profile. */
export interface WorkoutAthlete {
  readonly athleteId: string
  readonly categoryId: string
  readonly startedAt: Date | null
  readonly nickname: string | null
  /** As their identity was verified. */
  readonly securityFullName: string | null
}

export abstract class WorkoutAthleteRepository {
  /** A query finds by name; without one, all are listed. */
  abstract list(
    categoryId: string,
    query: string,
    cursor: string | null,
  ): Promise<Result<Page<WorkoutAthlete>>>
}
