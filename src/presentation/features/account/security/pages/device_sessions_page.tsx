import DevicesRounded from '@mui/icons-material/DevicesRounded'
import { Alert, Button, Stack } from '@mui/material'
import { useEffect } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { DeviceSession } from '@/domain/account/device_session'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { useLeaving } from '@/presentation/shared/account/use_leaving'
import { ConfirmationDialog } from '@/presentation/shared/dialogs/confirmation_dialog'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { AppShimmer } from '@/presentation/shared/feedback/app_shimmer'
import { RetryButton } from '@/presentation/shared/feedback/retry_button'
import { SkeletonListTile } from '@/presentation/shared/feedback/skeleton_list_tile'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { PullToRefresh } from '@/presentation/shared/layout/pull_to_refresh'
import type { DeviceSessionsCubit } from '../device_sessions_cubit'
import { DeviceSessionTile } from './device_session_tile'

interface DeviceSessionsPageProps {
  userId: string
  createCubit: () => DeviceSessionsCubit
}

/** Lists the devices on which the account is signed in. Each can be signed out. */
export function DeviceSessionsPage({ userId, createCubit }: DeviceSessionsPageProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const { isFreeToLeave } = useLeaving(userId)
  const cubit = useOwned(createCubit)
  const state = useCubitState(cubit)
  useEffect(() => void cubit.load(), [cubit])

  const { sessions, isLoading, revokingId } = state
  const isBusy = isLoading || revokingId !== null
  const signOut = async (session: DeviceSession) => {
    if (session.isCurrent && !(await isFreeToLeave())) return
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
      <PullToRefresh onRefresh={cubit.load}>
        <Stack spacing="16px" sx={{ maxWidth: 632, marginInline: 'auto', padding: '16px' }}>
          {state.revocationPending && <Alert severity="info">{translate.get('sessions.pending')}</Alert>}
          {state.errorKey && (
            <Alert
              severity="error"
              action={
                <RetryButton color="inherit" sx={{ whiteSpace: 'nowrap' }} onRetry={() => cubit.load()} />
              }
            >
              {translate.get(state.errorKey)}
            </Alert>
          )}
          {sessions.length > 0 && (
            <Stack component="ul" spacing="8px" sx={{ margin: 0, padding: 0, listStyle: 'none' }}>
              {sessions.map((session) => (
                <DeviceSessionTile
                  key={session.id}
                  session={session}
                  isRevoking={session.id === revokingId}
                  onRevoke={isBusy ? undefined : () => signOut(session)}
                />
              ))}
            </Stack>
          )}
          {sessions.length === 0 && isLoading && <Skeleton />}
          {state.nextCursor !== null && (
            <Button disabled={isBusy} onClick={() => cubit.load({ more: true })}>
              {translate.get('label.load_more')}
            </Button>
          )}
          {sessions.length === 0 && !isLoading && !state.errorKey && (
            <AppFeedback icon={DevicesRounded} title={translate.get('sessions.empty')} />
          )}
        </Stack>
      </PullToRefresh>
    </AppScaffold>
  )
}

function Skeleton() {
  return (
    <AppShimmer>
      <Stack spacing="8px">
        {[1, 2, 3, 4].map((row) => (
          <Stack key={row} sx={{ padding: '16px' }}>
            <SkeletonListTile avatarSize={40} hasSecondLine lastLineWidth={0.6} />
          </Stack>
        ))}
      </Stack>
    </AppShimmer>
  )
}
