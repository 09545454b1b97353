import { Box, Button, CircularProgress, Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { useCubitState } from '@/platform/state_holders/hooks'
import { useAimedAt } from '@/platform/taps/use_aimed_at'
import type { MessageListChat } from './message_list_chat'

/** Shown below the list while newer messages are missing in it, or may be: the progress, or buttons to load them. */
export function NewerHistoryControls({ chat }: { chat: MessageListChat }) {
  const translate = useTranslate()
  const status = useCubitState(chat, ({ status, newerHistory }) =>
    status === 'success' ? newerHistory : 'idle',
  )
  const aimed = useAimedAt()
  if (status === 'idle') return null
  return (
    <Box
      sx={({ roles }) => ({
        padding: '4px 12px',
        textAlign: 'center',
        backgroundColor: roles.surfaceContainerLow,
      })}
    >
      {status === 'loading' && <CircularProgress size={18} sx={{ display: 'block', margin: '4px auto' }} />}
      {status === 'incomplete' && (
        <>
          <Button onClick={() => chat.loadNewer()}>{translate.get('chat.loadNewer')}</Button>
          <Button ref={aimed} onClick={() => chat.jumpToLatest()}>
            {translate.get('chat.jumpToLatest')}
          </Button>
          <Typography variant="bodySmall">{translate.get('chat.jumpSeenHint')}</Typography>
        </>
      )}
      {status === 'failed' && (
        <Typography component="div" variant="bodyMedium">
          {translate.get('chat.newerHistoryFailed')}
          <Button onClick={() => chat.retryNewer()}>{translate.get('label.try_again')}</Button>
        </Typography>
      )}
    </Box>
  )
}
