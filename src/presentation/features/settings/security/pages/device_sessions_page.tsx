import DevicesRounded from '@mui/icons-material/DevicesRounded'
import LanguageRounded from '@mui/icons-material/LanguageRounded'
import LogoutRounded from '@mui/icons-material/LogoutRounded'
import { Alert, Box, Button, CircularProgress, IconButton, List, Tooltip, Typography } from '@mui/material'
import { useEffect } from 'react'
import { toCalendarDate } from '@/core/extensions/date_time_helper'
import { SkeletonListTile } from '@/core/helpers/skeleton_list_tile'
import { type Translate, useTranslate } from '@/core/texts/translate'
import type { DeviceSession } from '@/domain/entities/account/device_session'
import { useBlocState, useOwned } from '@/platform/bloc/hooks'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { AppFeedback } from '@/presentation/shared/widgets/app_feedback'
import { AppScaffold } from '@/presentation/shared/widgets/app_scaffold'
import { ConfirmationDialog } from '@/presentation/shared/widgets/confirmation_dialog'
import type { DeviceSessionsCubit } from '../device_sessions_cubit'

/** Where the account is signed in, with a way to sign each device out. */
export function DeviceSessionsPage({ createCubit }: { createCubit: () => DeviceSessionsCubit }) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const cubit = useOwned(createCubit)
  const state = useBlocState(cubit)
  useEffect(() => void cubit.load(), [cubit])

  const { sessions, isLoading, revokingId } = state
  const isBusy = isLoading || revokingId !== null
  const signOut = async (session: DeviceSession) => {
    const confirmed = await ConfirmationDialog.show(navigator, {
      title: 'sessions.revoke',
      message: session.isCurrent ? 'sessions.confirm_current' : 'sessions.confirm_other',
      confirm: 'sessions.revoke',
    })
    if (confirmed) await cubit.revoke(session)
  }
  if (state.accountChanged) {
    return (
      <AppScaffold title={translate.get('sessions.title')}>
        <AppFeedback icon={DevicesRounded} title={translate.get('sessions.account_changed')} />
      </AppScaffold>
    )
  }
  return (
    <AppScaffold title={translate.get('sessions.title')}>
      <Box sx={{ maxWidth: 600, marginInline: 'auto', padding: '16px' }}>
        {state.revocationPending && <Alert severity="info">{translate.get('sessions.pending')}</Alert>}
        {state.errorKey && (
          <Alert
            severity="error"
            action={
              <Button disabled={isLoading} onClick={() => cubit.load()}>
                {translate.get('label.retry')}
              </Button>
            }
          >
            {translate.getByName(state.errorKey)}
          </Alert>
        )}
        {isLoading && sessions.length === 0 ? (
          [1, 2, 3, 4].map((row) => <SkeletonListTile key={row} />)
        ) : (
          <List>
            {sessions.map((session) => (
              <DeviceSessionTile
                key={session.id}
                session={session}
                isRevoking={session.id === revokingId}
                onRevoke={isBusy ? undefined : () => signOut(session)}
              />
            ))}
          </List>
        )}
        {state.nextCursor !== null && (
          <Button fullWidth disabled={isLoading} onClick={() => cubit.load({ more: true })}>
            {translate.get('sessions.more')}
          </Button>
        )}
        {sessions.length === 0 && !isLoading && !state.errorKey && (
          <AppFeedback icon={DevicesRounded} title={translate.get('sessions.empty')} />
        )}
      </Box>
    </AppScaffold>
  )
}

interface DeviceSessionTileProps {
  session: DeviceSession
  isRevoking: boolean
  /** Absent while another request runs. */
  onRevoke?: () => void
}

function DeviceSessionTile({ session, isRevoking, onRevoke }: DeviceSessionTileProps) {
  const translate = useTranslate()
  const Icon = session.clientApp === 'admin' ? LanguageRounded : DevicesRounded
  return (
    <Box component="li" sx={{ display: 'flex', alignItems: 'center', gap: '16px', paddingBlock: '12px' }}>
      <Icon color={session.isCurrent ? 'primary' : undefined} />
      <Box sx={{ flex: 1, minWidth: 0 }}>
        <Typography variant="titleSmall" dir="auto">
          {session.deviceName || translate.get('sessions.unknown_device')}
        </Typography>
        <Typography
          variant="bodySmall"
          component="div"
          sx={({ roles }) => ({ color: roles.onSurfaceVariant })}
        >
          <div dir="auto">{`${session.platform} ${session.osVersion}`}</div>
          <div>{`${translate.get('sessions.last_login')}: ${lastLogin(session, translate)}`}</div>
        </Typography>
        {session.isCurrent && (
          <Typography variant="labelMedium" sx={({ roles }) => ({ color: roles.primary })}>
            {translate.get('sessions.current')}
          </Typography>
        )}
      </Box>
      {isRevoking ? (
        <CircularProgress size={24} sx={{ margin: '10px' }} />
      ) : (
        <Tooltip title={translate.get('sessions.revoke')}>
          <span>
            <IconButton aria-label={translate.get('sessions.revoke')} disabled={!onRevoke} onClick={onRevoke}>
              <LogoutRounded />
            </IconButton>
          </span>
        </Tooltip>
      )}
    </Box>
  )
}

function lastLogin({ lastLoginAtUtc }: DeviceSession, { language }: Translate): string {
  const time = lastLoginAtUtc.toLocaleTimeString(language, { hour: '2-digit', minute: '2-digit' })
  return `${toCalendarDate(lastLoginAtUtc, language)} ${time}`
}
