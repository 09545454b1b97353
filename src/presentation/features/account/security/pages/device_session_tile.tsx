import DevicesRounded from '@mui/icons-material/DevicesRounded'
import LanguageRounded from '@mui/icons-material/LanguageRounded'
import LogoutRounded from '@mui/icons-material/LogoutRounded'
import { Box, CircularProgress, IconButton, Tooltip, Typography } from '@mui/material'
import { toCalendarDate } from '@/core/formats/format_date'
import { type Translate, useTranslate } from '@/core/texts/translate'
import { mirroredIcon } from '@/core/theme/mirrored_icon'
import { type DeviceSession, systemOf } from '@/domain/account/device_session'
import { WrittenText } from '@/presentation/shared/layout/written_text'

interface DeviceSessionTileProps {
  session: DeviceSession
  isRevoking: boolean
  /** Absent while a request runs. */
  onRevoke?: () => void
}

export function DeviceSessionTile({ session, isRevoking, onRevoke }: DeviceSessionTileProps) {
  const translate = useTranslate()
  const Icon = session.clientApp === 'admin' ? LanguageRounded : DevicesRounded
  const isNamed = session.deviceName !== '' && session.deviceName !== 'unknown'
  const name = isNamed ? session.deviceName : translate.get('sessions.unknown_device')
  const system = systemOf(session)
  return (
    <Box
      component="li"
      sx={({ roles }) => ({
        display: 'flex',
        alignItems: 'center',
        gap: '16px',
        padding: '12px 4px 12px 16px',
        borderRadius: '20px',
        backgroundColor: roles.surfaceContainerLow,
      })}
    >
      <Icon sx={({ roles }) => ({ color: session.isCurrent ? roles.primary : roles.onSurfaceVariant })} />
      <Box sx={{ flex: 1, minWidth: 0, overflowWrap: 'anywhere' }}>
        <WrittenText component="div" variant="titleSmall">
          {name}
        </WrittenText>
        <Typography
          variant="bodySmall"
          component="div"
          sx={({ roles }) => ({ color: roles.onSurfaceVariant })}
        >
          {system !== name && (
            <Box dir="auto" sx={{ textAlign: 'left' }}>
              {system}
            </Box>
          )}
          <div>{`${translate.get('sessions.last_login')}: ${describeTime(session.lastLoginAtUtc, translate)}`}</div>
        </Typography>
        {session.isCurrent && (
          <Typography component="div" variant="labelMedium" sx={({ roles }) => ({ color: roles.primary })}>
            {translate.get('sessions.current')}
          </Typography>
        )}
      </Box>
      {isRevoking ? (
        <CircularProgress size={24} sx={{ margin: '12px' }} />
      ) : (
        <Tooltip title={translate.get('sessions.revoke')}>
          <span>
            <IconButton
              aria-label={`${translate.get('sessions.revoke')}: ${name}`}
              disabled={!onRevoke}
              onClick={onRevoke}
            >
              <LogoutRounded sx={mirroredIcon} />
            </IconButton>
          </span>
        </Tooltip>
      )}
    </Box>
  )
}

function describeTime(time: Date, { language }: Translate): string {
  const timeOfDay = time.toLocaleTimeString(language, { hour: '2-digit', minute: '2-digit' })
  return `${toCalendarDate(time, language)} ${timeOfDay}`
}
