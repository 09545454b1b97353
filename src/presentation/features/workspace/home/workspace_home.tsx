import CloudOffRounded from '@mui/icons-material/CloudOffRounded'
import { Box, Stack } from '@mui/material'
import { type ReactNode, useEffect, useRef } from 'react'
import { AccountWorkspaces } from '@/application/workspace/account_workspaces'
import { useTranslate } from '@/core/texts/translate'
import type { UserWorkspace, WorkspaceRoleType } from '@/domain/workspace/user_workspace'
import { useIsInFront } from '@/platform/navigation/use_is_in_front'
import { useService } from '@/platform/service_locator/use_service'
import { AppRetryFeedback } from '@/presentation/shared/feedback/app_retry_feedback'
import { AppShimmer, AppShimmerPlaceholder } from '@/presentation/shared/feedback/app_shimmer'
import { MembershipEnded } from '@/presentation/shared/workspace/membership_ended'
import { useWorkspaces } from '@/presentation/shared/workspace/use_workspaces'
import { NoWorkspaceHome } from './no_workspace_home'

interface WorkspaceHomeProps {
  accountId: string
  /** Whether the home tab is selected. */
  isActive: boolean
  /** Builds the home page of a sport, for athletes and for coaches. */
  buildSport: (workspace: UserWorkspace) => ReactNode
  /** Opens the page for joining a sport. `categoryId`: the sport whose membership the user wants to renew. */
  onJoin: (role: WorkspaceRoleType, categoryId?: string) => void
}

/** The content of the home tab: the selected workspace or, if there is none, the ways to join a sport. */
export function WorkspaceHome({ accountId, isActive, buildSport, onJoin }: WorkspaceHomeProps) {
  const translate = useTranslate()
  const workspaces = useService(AccountWorkspaces)
  const { status, selected, failure, openOrders } = useWorkspaces(accountId)
  // While there are open orders, a new membership can begin at any time. So the service is always asked then.
  useFreshness(isActive, (force) => workspaces.refresh(accountId, { force: force || openOrders > 0 }))

  if (selected) {
    return (
      // The key resets the content when another workspace is selected.
      <Box key={selected.id} sx={{ display: 'flex', flexDirection: 'column', height: '100%' }}>
        {!selected.isActive && <MembershipEnded onRenew={() => onJoin(selected.role, selected.categoryId)} />}
        <Box sx={{ flex: 1, minHeight: 0, overflow: 'auto' }}>{buildSport(selected)}</Box>
      </Box>
    )
  }
  switch (status) {
    case 'loading':
      return <Skeleton />
    case 'failed':
      return (
        <AppRetryFeedback
          icon={CloudOffRounded}
          title={translate.get('workout.home.load_workspaces_failed')}
          message={failure ? translate.explain(failure) : undefined}
          onRetry={() => workspaces.refresh(accountId, { force: true })}
        />
      )
    case 'ready':
      return <NoWorkspaceHome onJoin={onJoin} />
  }
}

/**
 * Calls `refresh` whenever the view becomes visible: with true if the user comes back from another page or application,
 * where something may have changed, and with false after a mere change of tabs.
 */
function useFreshness(isActive: boolean, refresh: (force: boolean) => Promise<void>): void {
  const isInFront = useIsInFront()
  const hasBeenAway = useRef(false)
  const latest = useRef(refresh)
  latest.current = refresh
  useEffect(() => {
    if (isInFront) void latest.current(hasBeenAway.current)
    hasBeenAway.current = !isInFront && (hasBeenAway.current || isActive)
  }, [isInFront, isActive])
}

function Skeleton() {
  return (
    <AppShimmer>
      <Stack spacing="12px" sx={{ maxWidth: 632, marginInline: 'auto', padding: '16px' }}>
        {[140, 96, 96].map((height, row) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the rows never change
          <AppShimmerPlaceholder key={row} height={height} radius={20} />
        ))}
      </Stack>
    </AppShimmer>
  )
}
