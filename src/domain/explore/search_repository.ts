import type { Result } from '@/core/errors/result'
import type { SearchUsersPage, SearchUsersQuery } from './search_user'

/** Searches users, and finds the names under which they appear in workspaces. */
export abstract class SearchRepository {
  abstract searchUsers(query: SearchUsersQuery): Promise<Result<SearchUsersPage>>
  /**
   * Returns the names of 1 to 50 users in one sports category, by user id. A user without a name there has null, or is
   * missing.
   */
  abstract getWorkspaceNames(
    categoryId: string,
    userIds: readonly string[],
  ): Promise<Result<Map<string, string | null>>>
}
