import LockRounded from '@mui/icons-material/LockRounded'
import TimerOffRounded from '@mui/icons-material/TimerOffRounded'
import { Box, IconButton } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { withAlpha } from '@/core/theme/colors'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useCubitState } from '@/platform/state_holders/hooks'
import { guideStep } from '@/presentation/shared/guide/guide_marks'
import { describeLifetime } from '../bubbles/describe_lifetime'
import type { PrivateMessageCubit } from '../private_message_cubit'
import { ChatSecuritySheet } from './chat_security_sheet'

/** Shows the timer after which new messages disappear. A tap opens the sheet that sets it. */
export function ChatSecurityButton({ chat }: { chat: PrivateMessageCubit }) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const ttlSeconds = useCubitState(chat, ({ settings }) => settings.ttlSeconds)
  const label = translate.get('label.private_chat_security')
  return (
    <IconButton
      {...guideStep('conversation.security')}
      aria-label={label}
      aria-haspopup="dialog"
      onClick={() => ChatSecuritySheet.show(navigator, label, chat)}
    >
      {/* The lock is moved aside a little, so that the badge does not cover it. */}
      <LockRounded sx={{ fontSize: 22, transform: 'translate(-3px, 3px)' }} />
      <Box
        component="span"
        sx={({ roles, typography }) => ({
          position: 'absolute',
          top: 1,
          insetInlineStart: 'calc(50% + 2px)',
          display: 'grid',
          placeItems: 'center',
          minWidth: 18,
          height: 16,
          paddingInline: '3px',
          borderRadius: '8px',
          backgroundColor: withAlpha(roles.onSurface, 0.5),
          color: roles.surface,
          fontFamily: typography.fontFamily,
          fontSize: 9,
          fontWeight: 600,
          lineHeight: 1,
          whiteSpace: 'nowrap',
        })}
      >
        {ttlSeconds === null ? (
          <TimerOffRounded sx={{ fontSize: 12 }} />
        ) : (
          describeLifetime(ttlSeconds, translate.language)
        )}
      </Box>
    </IconButton>
  )
}
