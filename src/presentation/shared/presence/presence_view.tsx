/*
 * Combines the live state of a user with a clock that ticks, and fades from one description to the
 * next. A new state or a new minute leads to a new text; if the presence is unknown, nothing is
 * shown.
 */
import { Box } from '@mui/material'
import { interval } from 'rxjs'
import { useTranslate } from '@/core/texts/translate'
import { deviceTime } from '@/platform/calendar/device_time'
import { useLatest } from '@/platform/streams/use_latest'
import { CrossFade } from '@/presentation/shared/layout/cross_fade'
import { describePresence } from './describe_presence'
import { useUserState } from './use_user_state'

/**
 * In milliseconds. Ticking more often than once a minute keeps the text from lagging far behind a
 * new minute.
 */
const moments = interval(20_000)

interface PresenceViewProps {
  userId: string
  /** Takes the text colour of the app bar. */
  inAppBar?: boolean
}

/** Shows in one line whether another user is online, or when they were last seen. */
export function PresenceView({ userId, inAppBar = false }: PresenceViewProps) {
  // Renders again as time passes: "just now" becomes "1 minute ago".
  const now = useLatest(moments, () => deviceTime().setSeconds(0, 0))
  // `now` is cut to the full minute, so a visit at 12:00:40 has a negative age until 12:01 and
  // reads "just now"; at 12:02 its age is 80 seconds, "1 minute ago".
  const presence = describePresence(useUserState(userId), now, useTranslate())
  // Comes after the hooks, which have to run in every render.
  if (!presence) return null
  const { text, isOnline } = presence
  // The id is made of what is visible, so a tick that leaves the text as it was keeps the same id.
  return (
    <CrossFade id={`${isOnline} ${text}`} milliseconds={300}>
      <Box
        component="span"
        sx={({ typography, roles }) => ({
          ...typography.bodySmall,
          display: 'flex',
          alignItems: 'center',
          gap: '6px',
          minWidth: 0,
          ...(inAppBar ? { color: 'inherit', fontWeight: 500 } : { color: roles.onSurfaceVariant }),
        })}
      >
        {isOnline && <StatusDot />}
        <Box component="span" sx={{ overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' }}>
          {text}
        </Box>
      </Box>
    </CrossFade>
  )
}

function StatusDot() {
  return (
    <Box
      component="span"
      sx={({ extraColors }) => ({
        flexShrink: 0,
        width: 8,
        height: 8,
        borderRadius: '50%',
        backgroundColor: extraColors.green,
      })}
    />
  )
}
