import { useMemo } from 'react'
import { AccountWorkspaces, type AccountWorkspacesState } from '@/application/workspace/account_workspaces'
import { useService } from '@/platform/service_locator/use_service'
import { useLatest } from '@/platform/streams/use_latest'

/** Returns the account's workspaces, and renders the view again when they change. */
export function useWorkspaces(accountId: string): AccountWorkspacesState {
  const workspaces = useService(AccountWorkspaces)
  const changes = useMemo(() => workspaces.watch(accountId), [workspaces, accountId])
  return useLatest(changes, () => workspaces.current(accountId))
}
