import AddRounded from '@mui/icons-material/AddRounded'
import SchoolOutlined from '@mui/icons-material/SchoolOutlined'
import WorkspacesRounded from '@mui/icons-material/WorkspacesRounded'
import { Avatar, Box, Divider, Stack, Typography } from '@mui/material'
import { AccountWorkspaces } from '@/application/workspace/account_workspaces'
import { useTranslate } from '@/core/texts/translate'
import { type UserWorkspace, type WorkspaceRoleType, workspaceName } from '@/domain/workspace/user_workspace'
import { useClose } from '@/platform/navigation/navigator_view'
import { useService } from '@/platform/service_locator/use_service'
import { DrawerChoiceTile } from '@/presentation/shared/drawer/drawer_choice_tile'
import { DrawerMenuTile } from '@/presentation/shared/drawer/drawer_menu_tile'
import { AppShimmer, AppShimmerPlaceholder } from '@/presentation/shared/feedback/app_shimmer'
import { RetryButton } from '@/presentation/shared/feedback/retry_button'
import { useWorkspaces } from '@/presentation/shared/workspace/use_workspaces'

/** The role in which the user wants to join another workspace. Returned by the list of workspaces. */
export type WorkspaceWish = WorkspaceRoleType

/** A list of the account's workspaces, with entries to join another one as athlete or coach. */
export function DrawerWorkspacesView({ accountId }: { accountId: string }) {
  const translate = useTranslate()
  const close = useClose<WorkspaceWish>()
  const service = useService(AccountWorkspaces)
  const { workspaces, selected, status, failure } = useWorkspaces(accountId)
  const choose = async ({ id }: UserWorkspace) => {
    if (await service.select(accountId, id)) close()
  }
  return (
    <Box sx={({ roles }) => ({ backgroundColor: roles.surfaceContainerLow })}>
      <Stack
        spacing="4px"
        // Part of the third row stays visible, to show that the list scrolls. The entries below the list do not scroll
        // with it.
        sx={{ padding: '8px', maxHeight: workspaces.length > 2 ? 160 : undefined, overflow: 'auto' }}
      >
        {status === 'loading' && (
          <AppShimmer>
            <AppShimmerPlaceholder height={64} radius={12} />
          </AppShimmer>
        )}
        {status === 'ready' && workspaces.length === 0 && (
          <Typography variant="bodyMedium" sx={{ padding: '8px' }}>
            {translate.get('label.no_workspaces_yet')}
          </Typography>
        )}
        {inOrder(workspaces).map((workspace) => (
          <DrawerChoiceTile
            key={workspace.id}
            leading={
              <Avatar
                sx={({ roles }) => ({
                  width: 36,
                  height: 36,
                  color: roles.onSecondaryContainer,
                  backgroundColor: roles.secondaryContainer,
                })}
              >
                <WorkspacesRounded sx={{ fontSize: 20 }} />
              </Avatar>
            }
            title={workspaceName(workspace, translate.language)}
            subtitle={[
              translate.get(workspace.role === 'mentor' ? 'label.mentor' : 'drawer.athlete'),
              ...(workspace.isActive ? [] : [translate.get('drawer.history_only')]),
            ].join(' · ')}
            selected={workspace.id === selected?.id}
            onTap={() => choose(workspace)}
          />
        ))}
        {failure && (
          <Stack spacing="4px" sx={{ alignItems: 'center', padding: '4px' }}>
            <Typography variant="bodySmall" color="error" sx={{ textAlign: 'center' }}>
              {translate.explain(failure)}
            </Typography>
            <RetryButton size="small" onRetry={() => service.refresh(accountId, { force: true })} />
          </Stack>
        )}
      </Stack>
      <Divider />
      <Stack spacing="4px" sx={{ padding: '8px' }}>
        <DrawerMenuTile
          icon={AddRounded}
          label={translate.get('label.join_workspace')}
          onTap={() => close('member')}
        />
        <DrawerMenuTile
          icon={SchoolOutlined}
          label={translate.get('label.mentor_workspace_entry')}
          onTap={() => close('mentor')}
        />
      </Stack>
    </Box>
  )
}

/** Groups the workspaces by sport. In each sport, the athlete's workspace comes before the coach's. */
function inOrder(workspaces: readonly UserWorkspace[]): UserWorkspace[] {
  const sports = [...new Set(workspaces.map(({ categoryId }) => categoryId))]
  return sports.flatMap((sport) => {
    const own = workspaces.filter(({ categoryId }) => categoryId === sport)
    return [...own.filter(({ role }) => role === 'member'), ...own.filter(({ role }) => role === 'mentor')]
  })
}
