import { list, object, text } from '@/core/json/json_reader'
import type { AppHttpClient } from '@/core/network/app_http_client'
import { searchService } from '@/infrastructure/configs/service_addresses'
import {
  type PublicUserIdentityDto,
  readPublicUserIdentity,
} from '@/infrastructure/dtos/public_user_identity_dto'

const readWorkspaceName = object<[userId: string, name: string | null]>((field) => [
  field('userId', text, ''),
  field('fullName', text, null),
])

export class SearchRemoteDataSource {
  constructor(private readonly http: AppHttpClient) {}

  async getPublicIdentities(userIds: readonly string[]): Promise<PublicUserIdentityDto[]> {
    if (userIds.length < 1 || userIds.length > 50) throw new RangeError('Supply 1 to 50 user IDs')
    const response = await this.http.get(searchService`search/public-identities`, {
      query: { userIds: userIds.join(',') },
    })
    return response.read(list(readPublicUserIdentity))
  }

  /** Null for a user who has no name there. */
  async getWorkspaceNames(
    categoryId: string,
    userIds: readonly string[],
  ): Promise<Map<string, string | null>> {
    if (categoryId === '' || userIds.length < 1 || userIds.length > 50) {
      throw new RangeError('Invalid workspace identity scope')
    }
    const response = await this.http.get(searchService`search/workspace-identities`, {
      query: { categoryId, userIds: userIds.join(',') },
    })
    const names = response.read(list(readWorkspaceName))
    return new Map(names.filter(([userId]) => userIds.includes(userId)))
  }
}
