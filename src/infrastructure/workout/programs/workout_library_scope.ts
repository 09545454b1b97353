import { AccountContext } from '@/core/context/account_context'
import { ValidationException } from '@/core/exceptions/server_exception'
import type { UserWorkspace } from '@/domain/workspace/user_workspace'

/** Programs and movements are kept for a group of sports categories; screens know the category of their workspace. */
export class WorkoutLibraryScope {
  constructor(
    private readonly workspaces: {
      getCachedWorkspaces(accountId: string): Pick<UserWorkspace, 'categoryId' | 'groupId'>[]
    },
  ) {}

  /** Takes the id of a category or of a group. */
  resolve(categoryId: string, accountId = AccountContext.currentId): string {
    const workspace = this.workspaces
      .getCachedWorkspaces(accountId)
      .find((candidate) => candidate.categoryId === categoryId || candidate.groupId === categoryId)
    if (!workspace?.groupId) throw new ValidationException('workspace.catalog_not_ready')
    return workspace.groupId
  }
}
