import { enveloped, type JsonRecord, record } from '@/core/json/json_reader'
import type { AppHttpClient } from '@/core/network/app_http_client'
import type { SportsProfileEdit } from '@/domain/sports_profile/sports_workspace_profile'
import { nullWhenMissing } from '@/infrastructure/http/null_when_missing'
import { fitnessService, sportsAggregateService } from '@/infrastructure/http/service_addresses'
import { sportsProfileToJson } from './sports_profile_dto'

/** Returns sports profiles as JSON, which `readSportsProfile` reads later; null for a user without a profile. */
export class SportsProfileRemoteDataSource {
  constructor(private readonly http: AppHttpClient) {}

  getProfile(userId: string, categoryId: string): Promise<JsonRecord | null> {
    return this.find(sportsAggregateService`sports-workspaces/${userId}/${categoryId}`)
  }

  getMyProfile(categoryId: string): Promise<JsonRecord | null> {
    return this.find(fitnessService`sports/profiles/me/${categoryId}`)
  }

  async upsertProfile(edit: SportsProfileEdit): Promise<void> {
    await this.http.put(fitnessService`sports/profiles`, {
      ifUnanswered: 'sendAgain',
      body: sportsProfileToJson(edit),
    })
  }

  private async find(address: URL): Promise<JsonRecord | null> {
    const response = await nullWhenMissing(this.http.get(address))
    return response && response.data !== null ? response.read(enveloped(record, 'data')) : null
  }
}
