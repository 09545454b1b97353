import {
  anyText,
  dateTime,
  enveloped,
  filledText,
  looseList,
  objectInEitherCase,
  orNull,
} from '@/core/json/json_reader'
import { type Page, page } from '@/core/json/page'
import type { AppHttpClient } from '@/core/network/app_http_client'
import type { WorkoutAthlete } from '@/domain/workout/athletes/workout_athlete'
import { fitnessService, searchService } from '@/infrastructure/http/service_addresses'

const readAthlete = objectInEitherCase<WorkoutAthlete>((field) => ({
  athleteId: field('athleteId', anyText, ''),
  categoryId: field('categoryId', anyText, ''),
  startedAt: field('startedAtUtc', orNull(dateTime), null),
  nickname: field('nickname', anyText, null),
  securityFullName: field('securityFullName', anyText, null),
}))

const readFoundAthlete = objectInEitherCase<WorkoutAthlete>((field) => ({
  athleteId: field('userId', anyText, ''),
  categoryId: field('relationshipCategoryId', anyText, ''),
  startedAt: field('relationshipStartedAtUtc', orNull(dateTime), null),
  nickname: field('nickname', anyText, null),
  securityFullName: field('securityFullName', anyText, null),
}))

const readFoundPage = objectInEitherCase<Page<WorkoutAthlete>>((field) => ({
  items: field('items', looseList(readFoundAthlete), []),
  next: field('nextSearchAfter', filledText, null),
}))

/** The fitness service lists a coach's athletes; the search service finds them by name. */
export class WorkoutAthleteRemoteDataSource {
  constructor(private readonly http: AppHttpClient) {}

  async list(categoryId: string, query: string, cursor: string | null): Promise<Page<WorkoutAthlete>> {
    const q = query.trim()
    if (q) {
      const found = await this.http.get(searchService`Search/coach-athletes`, {
        query: { categoryId, limit: 20, searchAfter: cursor, q },
      })
      return found.read(enveloped(readFoundPage, 'data'))
    }
    const response = await this.http.get(fitnessService`sports/athletes/page`, {
      query: { categoryId, pageSize: 20, cursor },
    })
    return response.read(enveloped(page(readAthlete), 'data'))
  }
}
