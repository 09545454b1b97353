import { type Result, success } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { SearchRepository } from '@/domain/explore/search_repository'

const usersPerRequest = 50

interface Params {
  categoryId: string
  userIds: readonly string[]
  isActive: () => boolean
}

/** Returns the names under which users appear in a sports category; null for a user who has none. */
export class GetWorkspaceNamesUseCase extends AccountUseCase<Map<string, string | null>, Params> {
  constructor(private readonly search: Pick<SearchRepository, 'getWorkspaceNames'>) {
    super()
  }

  protected async execute({
    categoryId,
    userIds,
    isActive,
  }: Params): Promise<Result<Map<string, string | null>>> {
    const names = new Map<string, string | null>()
    for (let first = 0; first < userIds.length && isActive(); first += usersPerRequest) {
      const some = userIds.slice(first, first + usersPerRequest)
      const found = await this.search.getWorkspaceNames(categoryId, some)
      if (!found.ok) return found
      for (const [userId, name] of found.value) names.set(userId, name)
    }
    return success(names)
  }
}
