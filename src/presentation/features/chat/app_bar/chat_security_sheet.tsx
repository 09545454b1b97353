import CloseRounded from '@mui/icons-material/CloseRounded'
import InfoOutlined from '@mui/icons-material/InfoOutlined'
import LockRounded from '@mui/icons-material/LockRounded'
import { Box, ButtonBase, Card, IconButton, Switch, Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'
import { useCubitState } from '@/platform/state_holders/hooks'
import { SheetHandle } from '@/presentation/shared/dialogs/sheet_handle'
import { describeLifetime } from '../bubbles/describe_lifetime'
import type { PrivateMessageCubit } from '../private_message_cubit'

/** In seconds; null lets messages stay. */
const lifetimes = [null, 30, 60, 300, 3600, 86_400]

type Chat = Pick<PrivateMessageCubit, 'state' | 'stream' | 'setTtl'>

/** Explains the end-to-end encryption of a chat, and sets the timer after which new messages disappear. */
export function ChatSecuritySheet({ chat }: { chat: Chat }) {
  const translate = useTranslate()
  const close = useClose()
  const ttlSeconds = useCubitState(chat, ({ settings }) => settings.ttlSeconds)
  return (
    <Box sx={{ padding: 'calc(env(safe-area-inset-top) + 16px) 20px 0', overflow: 'auto' }}>
      <Box sx={{ display: 'flex', alignItems: 'center', justifyContent: 'space-between', gap: '8px' }}>
        <Typography component="h2" variant="titleLarge" sx={{ fontWeight: 700 }}>
          {translate.get('label.private_chat_security')}
        </Typography>
        <IconButton aria-label={translate.get('label.close')} onClick={() => close()}>
          <CloseRounded />
        </IconButton>
      </Box>

      <Card
        sx={{
          display: 'flex',
          alignItems: 'center',
          gap: '12px',
          margin: '12px 0 20px',
          padding: '12px 16px',
        }}
      >
        <LockRounded color="primary" />
        <Box sx={{ flex: 1, minWidth: 0 }}>
          <Typography variant="bodyLarge" sx={{ fontWeight: 600 }}>
            {translate.get('label.e2ee_title')}
          </Typography>
          <Typography variant="bodySmall">{translate.get('label.e2ee_enabled_desc')}</Typography>
        </Box>
        <Switch
          checked
          // End-to-end encryption cannot be turned off.
          readOnly
          slotProps={{ input: { 'aria-label': translate.get('label.e2ee_title'), 'aria-readonly': true } }}
        />
      </Card>

      <Typography component="h3" variant="titleMedium" sx={{ fontWeight: 600 }}>
        {translate.get('label.disappearing_timer')}
      </Typography>
      <Box
        sx={{
          display: 'flex',
          flexWrap: 'wrap',
          justifyContent: 'center',
          gap: '12px 8px',
          padding: '16px 0',
        }}
      >
        {lifetimes.map((seconds) => (
          <LifetimeChip
            key={seconds}
            label={
              seconds === null ? translate.get('label.off') : describeLifetime(seconds, translate.language)
            }
            isChosen={seconds === ttlSeconds}
            onChosen={() => chat.setTtl(seconds)}
          />
        ))}
      </Box>
      <Box sx={{ display: 'flex', gap: '8px' }}>
        <InfoOutlined sx={{ fontSize: 18 }} />
        <Typography variant="bodySmall" sx={{ lineHeight: 1.4 }}>
          {translate.get('label.e2ee_setting_footer')}
        </Typography>
      </Box>
      <SheetHandle isAtFoot />
    </Box>
  )
}

ChatSecuritySheet.show = (navigator: AppNavigator, label: string, chat: Chat) =>
  navigator.push(() => <ChatSecuritySheet chat={chat} />, { kind: 'topSheet', label })

interface LifetimeChipProps {
  label: string
  isChosen: boolean
  onChosen: () => void
}

function LifetimeChip({ label, isChosen, onChosen }: LifetimeChipProps) {
  return (
    <ButtonBase
      aria-pressed={isChosen}
      onClick={onChosen}
      sx={({ roles, typography }) => ({
        ...typography.bodyMedium,
        minWidth: 88,
        minHeight: 44,
        padding: '8px 12px',
        borderRadius: '12px',
        fontWeight: isChosen ? 700 : 400,
        color: isChosen ? roles.onPrimary : roles.onSurface,
        backgroundColor: isChosen ? roles.primary : roles.surfaceContainerHighest,
        transition: 'background-color 150ms',
      })}
    >
      {label}
    </ButtonBase>
  )
}
