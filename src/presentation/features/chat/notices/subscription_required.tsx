import DirectionsRunRounded from '@mui/icons-material/DirectionsRunRounded'
import SchoolOutlined from '@mui/icons-material/SchoolOutlined'
import {
  Button,
  DialogActions,
  DialogContent,
  DialogTitle,
  List,
  ListItemButton,
  ListItemIcon,
  ListItemText,
  Typography,
} from '@mui/material'
import type { ReactNode } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'
import { SheetHandle } from '@/presentation/shared/dialogs/sheet_handle'

/** Builds the page on which the user takes up a role in a sport, and subscribes. */
export type OnboardingBuilder = (role: WorkspaceRoleType) => ReactNode

/** Says that a message needs a subscription, and leads to one. */
export async function offerSubscription(
  navigator: AppNavigator,
  buildOnboarding: OnboardingBuilder,
): Promise<void> {
  const wants = await navigator.push<boolean>(() => <SubscriptionDialog />, { kind: 'dialog' })
  if (!wants) return
  const role = await navigator.push<WorkspaceRoleType>(() => <RoleSheet />, { kind: 'sheet' })
  if (role) await navigator.push(() => buildOnboarding(role))
}

function SubscriptionDialog() {
  const translate = useTranslate()
  const close = useClose<boolean>()
  return (
    <>
      <DialogTitle>{translate.get('chat.error.message_not_sent')}</DialogTitle>
      <DialogContent>
        <Typography variant="bodyMedium">{translate.get('chat.error.subscription_required')}</Typography>
      </DialogContent>
      <DialogActions>
        <Button onClick={() => close()}>{translate.get('label.close')}</Button>
        <Button variant="filled" onClick={() => close(true)}>
          {translate.get('chat.action.buy_subscription')}
        </Button>
      </DialogActions>
    </>
  )
}

const roles = [
  { role: 'member', icon: DirectionsRunRounded, label: 'drawer.athlete' },
  { role: 'mentor', icon: SchoolOutlined, label: 'label.coach' },
] as const

function RoleSheet() {
  const translate = useTranslate()
  const close = useClose<WorkspaceRoleType>()
  return (
    <>
      <SheetHandle />
      <Typography component="h2" variant="titleLarge" sx={{ paddingInline: '16px' }}>
        {translate.get('label.choose_workspace_role')}
      </Typography>
      <List sx={{ padding: '8px 0 calc(16px + env(safe-area-inset-bottom))' }}>
        {roles.map(({ role, icon: Icon, label }) => (
          <ListItemButton key={role} onClick={() => close(role)}>
            <ListItemIcon>
              <Icon />
            </ListItemIcon>
            <ListItemText>{translate.get(label)}</ListItemText>
          </ListItemButton>
        ))}
      </List>
    </>
  )
}
