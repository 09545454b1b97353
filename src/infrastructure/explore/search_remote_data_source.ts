import { list, object, text } from '@/core/json/json_reader'
import type { AppHttpClient } from '@/core/network/app_http_client'
import type { SearchUsersPage, SearchUsersQuery } from '@/domain/explore/search_user'
import { searchService } from '@/infrastructure/http/service_addresses'
import {
  type PublicUserIdentityDto,
  readPublicUserIdentity,
} from '@/infrastructure/profile/public_user_identity_dto'
import { readSearchUsersPage } from './search_users_dto'

const readWorkspaceName = object<[userId: string, name: string | null]>((field) => [
  field('userId', text, ''),
  field('fullName', text, null),
])

export class SearchRemoteDataSource {
  constructor(private readonly http: AppHttpClient) {}

  async searchUsers({ query, sort, minRating, ...wanted }: SearchUsersQuery): Promise<SearchUsersPage> {
    const isOwnOrder = typeof sort === 'string'
    const response = await this.http.get(searchService`search/users`, {
      query: {
        q: query?.trim() || null,
        gender: wanted.gender,
        city: wanted.city?.trim() || null,
        province: wanted.province?.trim() || null,
        country: wanted.country?.trim() || null,
        role: wanted.role,
        groupId: wanted.groupId?.trim() || null,
        categoryId: wanted.categoryId?.trim() || null,
        minAge: wanted.minAge,
        maxAge: wanted.maxAge,
        // The service only accepts a number with a decimal point.
        minRating: Number.isInteger(minRating) ? `${minRating}.0` : minRating,
        minExperienceMonths: wanted.minExperienceMonths,
        sortBy: isOwnOrder ? null : sort.map(({ field, order }) => `${field}:${order}`).join(','),
        sort: isOwnOrder ? sort : null,
        seed: wanted.randomSeed,
        limit: wanted.limit,
        searchAfter: wanted.nextSearchAfter?.trim() || null,
      },
    })
    return response.read(readSearchUsersPage)
  }

  async getPublicIdentities(userIds: readonly string[]): Promise<PublicUserIdentityDto[]> {
    if (userIds.length < 1 || userIds.length > 50) throw new RangeError('Supply 1 to 50 user IDs')
    const response = await this.http.get(searchService`search/public-identities`, {
      query: { userIds: userIds.join(',') },
    })
    return response.read(list(readPublicUserIdentity))
  }

  /** Returns the names by user id. The name is null if the user has none in this category. */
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
