import type { ReactNode } from 'react'
import { isActiveAs, type UserWorkspace, type WorkspaceRoleType } from '@/domain/workspace/user_workspace'
import type { DrawerEntry } from '@/presentation/app/navigation/drawer_entries'

/** An entry that is shown while the account has an active membership with this role in the sport that is open. */
export const entryAs = (
  role: WorkspaceRoleType,
  build: (of: { accountId: string; workspace: UserWorkspace }) => ReactNode,
  entry: Omit<DrawerEntry, 'isShown' | 'build'>,
): DrawerEntry => ({
  ...entry,
  isShown: ({ workspace }) => isActiveAs(role, workspace),
  build: ({ accountId, workspace }) => workspace && build({ accountId, workspace }),
})
