import { Box, Button, Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { useCubitState } from '@/platform/state_holders/hooks'
import { useAimedAt } from '@/platform/taps/use_aimed_at'
import type { PrivateMessageCubit } from '../private_message_cubit'

/** Asks, above the text field, whether to clear the messages that may have come after the user had cleared the chat. */
export function OvertakenClearing({ chat }: { chat: PrivateMessageCubit }) {
  const translate = useTranslate()
  const scope = useCubitState(chat, ({ overtakenClearing }) => overtakenClearing?.scope)
  const aimed = useAimedAt()
  if (!scope) return null
  const question =
    scope === 'everyone' ? 'chat.written_since_clearing_for_both' : 'chat.written_since_clearing'
  return (
    <Box
      role="status"
      sx={({ roles }) => ({ padding: '8px 16px 4px', backgroundColor: roles.surfaceContainerLow })}
    >
      <Typography variant="bodyMedium">{translate.get(question)}</Typography>
      <Box sx={{ display: 'flex', justifyContent: 'flex-end', flexWrap: 'wrap' }}>
        <Button onClick={() => void chat.settleClearing(false)}>{translate.get('chat.keep_new')}</Button>
        <Button ref={aimed} color="error" onClick={() => void chat.settleClearing(true)}>
          {translate.get('chat.clear_new')}
        </Button>
      </Box>
    </Box>
  )
}
