import type { Result } from '@/core/errors/result'
import type { SearchUsersPage, SearchUsersQuery } from './search_user'

/** The search service, which also knows under which names users appear. */
export abstract class SearchRepository {
  abstract searchUsers(query: SearchUsersQuery): Promise<Result<SearchUsersPage>>
  /** Of 1 to 50 users in one category of a workspace; null for one who has no name there. */
  abstract getWorkspaceNames(
    categoryId: string,
    userIds: readonly string[],
  ): Promise<Result<Map<string, string | null>>>
}
