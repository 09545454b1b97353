import { useMemo } from 'react'
import { AccountWorkspaces, type AccountWorkspacesState } from '@/application/workspace/account_workspaces'
import { useService } from '@/platform/service_locator/use_service'
import { useLatest } from '@/platform/streams/use_latest'

/** The account's workspaces as they are now; the view follows them. */
export function useWorkspaces(accountId: string): AccountWorkspacesState {
  const workspaces = useService(AccountWorkspaces)
  const changes = useMemo(() => workspaces.watch(accountId), [workspaces, accountId])
  return useLatest(changes, () => workspaces.current(accountId))
}
