import ArrowDropDownRounded from '@mui/icons-material/ArrowDropDownRounded'
import SettingsOutlined from '@mui/icons-material/SettingsOutlined'
import WorkspacesRounded from '@mui/icons-material/WorkspacesRounded'
import { IconButton, Tooltip, Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { type UserWorkspace, workspaceName } from '@/domain/workspace/user_workspace'
import { IconBadge } from '@/presentation/shared/feedback/icon_badge'
import { DrawerCard } from './drawer_card'

interface DrawerWorkspaceViewProps {
  workspace: UserWorkspace | null
  onOpenProfile: (() => void) | undefined
  /** Undefined unless the membership is active. */
  onOpenSettings: (() => void) | undefined
  /** `card`: the element beside which the list of workspaces opens. */
  onSwitch: (card: Element) => void
}

/** The card of the selected workspace. */
export function DrawerWorkspaceView({
  workspace,
  onOpenProfile,
  onOpenSettings,
  onSwitch,
}: DrawerWorkspaceViewProps) {
  const translate = useTranslate()
  return (
    <DrawerCard
      leading={<IconBadge icon={WorkspacesRounded} size={48} iconSize={24} />}
      caption={translate.get('label.current_workspace')}
      title={
        workspace ? workspaceName(workspace, translate.language) : translate.get('drawer.choose_workspace')
      }
      onTap={onOpenProfile}
      onChoose={onSwitch}
      actions={(choose) => (
        <>
          <Tooltip title={translate.get('drawer.switch_workspace')}>
            <IconButton aria-haspopup="dialog" onClick={choose}>
              <ArrowDropDownRounded />
            </IconButton>
          </Tooltip>
          {onOpenSettings && (
            <Tooltip title={translate.get('label.workspace_settings')}>
              <IconButton onClick={onOpenSettings}>
                <SettingsOutlined />
              </IconButton>
            </Tooltip>
          )}
        </>
      )}
    >
      {workspace && (
        <Typography
          component="div"
          variant="bodySmall"
          sx={({ roles }) => ({ color: roles.onSurfaceVariant })}
        >
          {translate.get(workspace.role === 'mentor' ? 'label.mentor' : 'drawer.athlete')}
        </Typography>
      )}
    </DrawerCard>
  )
}
