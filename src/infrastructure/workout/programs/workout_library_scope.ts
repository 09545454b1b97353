import { AccountContext } from '@/core/context/account_context'
import { ValidationException } from '@/core/exceptions/server_exception'
import type { UserWorkspace } from '@/domain/workspace/user_workspace'

/** Finds the group of a sports category. Programs and movements belong to a group, not to a category. */
export class WorkoutLibraryScope {
  constructor(
    private readonly workspaces: {
      getCachedWorkspaces(accountId: string): Pick<UserWorkspace, 'categoryId' | 'groupId'>[]
    },
  ) {}

  /** Returns the id of the group. `categoryId` can be the id of a category or of a group. */
  resolve(categoryId: string, accountId = AccountContext.currentId): string {
    const groupId = this.find(categoryId, accountId)
    if (!groupId) throw new ValidationException('workspace.catalog_not_ready')
    return groupId
  }

  /** Whether two categories share their programs and movements. */
  isShared(categoryId: string, other: string): boolean {
    const groupId = this.find(categoryId, AccountContext.currentId)
    return (
      categoryId === other || (groupId !== null && groupId === this.find(other, AccountContext.currentId))
    )
  }

  private find(categoryId: string, accountId: string): string | null {
    const workspace = this.workspaces
      .getCachedWorkspaces(accountId)
      .find((candidate) => candidate.categoryId === categoryId || candidate.groupId === categoryId)
    return workspace?.groupId ?? null
  }
}
