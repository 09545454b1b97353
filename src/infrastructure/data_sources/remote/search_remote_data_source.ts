import { list } from '@/core/json/json_reader'
import type { AppHttpClient } from '@/core/network/app_http_client'
import { searchService } from '@/infrastructure/configs/service_addresses'
import {
  type PublicUserIdentityDto,
  readPublicUserIdentity,
} from '@/infrastructure/dtos/public_user_identity_dto'

export class SearchRemoteDataSource {
  constructor(private readonly http: AppHttpClient) {}

  async getPublicIdentities(userIds: readonly string[]): Promise<PublicUserIdentityDto[]> {
    if (userIds.length < 1 || userIds.length > 50) throw new RangeError('Supply 1 to 50 user IDs')
    const response = await this.http.get(searchService`search/public-identities`, {
      query: { userIds: userIds.join(',') },
    })
    return response.read(list(readPublicUserIdentity))
  }
}
