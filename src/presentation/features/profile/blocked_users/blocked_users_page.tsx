import BlockRounded from '@mui/icons-material/BlockRounded'
import { Box, Button, CircularProgress, type Theme, Typography } from '@mui/material'
import { useEffect } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { withAlpha } from '@/core/theme/colors'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { RetryButton } from '@/presentation/shared/feedback/retry_button'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { goneStyle, useLingeringRows } from '@/presentation/shared/lists/use_lingering_rows'
import { useNotices } from '@/presentation/shared/notices/use_notices'
import type { BlockedUsersCubit } from '@/presentation/shared/profile/blocked_users_cubit'
import {
  ProfileRefreshScope,
  VisibleProfileView,
} from '@/presentation/shared/profile/refresh/profile_refresh_scope'
import { BlockedUserTile } from './blocked_user_tile'

interface BlockedUsersPageProps {
  createCubit: () => BlockedUsersCubit
  openChat: (userId: string) => void
}

/** Lists the users whom the account has blocked, with buttons to unblock them. */
export function BlockedUsersPage({ createCubit, openChat }: BlockedUsersPageProps) {
  const translate = useTranslate()
  const cubit = useOwned(createCubit)
  const { userIds, nextCursor, isLoading, hasFailed } = useCubitState(cubit)
  const { rows, hasGone } = useLingeringRows(userIds)
  useNotices(cubit)
  useEffect(() => void cubit.load(), [cubit])

  const isEmpty = rows.length === 0 && nextCursor === null
  const more = (nextCursor !== null || hasFailed || isLoading) && (
    <Box sx={{ display: 'grid', placeItems: 'center', minHeight: isEmpty ? '100%' : 64 }}>
      {isLoading ? (
        <CircularProgress size={isEmpty ? 40 : 24} />
      ) : hasFailed ? (
        <RetryButton onRetry={cubit.load} />
      ) : (
        <Button onClick={cubit.load}>{translate.get('label.load_more')}</Button>
      )}
    </Box>
  )
  return (
    <AppScaffold title={translate.get('label.blocked_users')}>
      {isEmpty ? (
        more || <NobodyBlocked />
      ) : (
        <ProfileRefreshScope>
          <Box component="ul" sx={listStyle}>
            {rows.map((userId, place) => (
              <li key={userId} inert={hasGone(userId)}>
                <VisibleProfileView userId={userId}>
                  <BlockedUserTile
                    userId={userId}
                    place={place}
                    onOpen={() => openChat(userId)}
                    onUnblock={() => cubit.setBlocked(userId, false)}
                  />
                </VisibleProfileView>
              </li>
            ))}
          </Box>
          {more}
        </ProfileRefreshScope>
      )}
    </AppScaffold>
  )
}

function NobodyBlocked() {
  const translate = useTranslate()
  return (
    <Box
      sx={{
        display: 'grid',
        placeContent: 'center',
        justifyItems: 'center',
        gap: '12px',
        minHeight: '100%',
        padding: '20px',
        textAlign: 'center',
      }}
    >
      <BlockRounded sx={({ roles }) => ({ fontSize: 56, color: roles.outline })} />
      <Typography variant="bodyMedium">{translate.get('label.no_blocked_users')}</Typography>
    </Box>
  )
}

const listStyle = ({ roles }: Theme) => ({
  maxWidth: 632,
  margin: '0 auto',
  padding: '12px 16px',
  listStyle: 'none',
  '& [inert]': goneStyle,
  '& li + li': { borderTop: `1px solid ${withAlpha(roles.outlineVariant, 0.4)}` },
})
