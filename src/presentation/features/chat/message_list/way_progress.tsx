import { Fade, LinearProgress } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { useCubitState } from '@/platform/state_holders/hooks'
import type { MessageListChat } from './message_list_chat'

/** Shows progress while all messages back to a distant one are being loaded. */
export function WayProgress({ chat }: { chat: MessageListChat }) {
  const translate = useTranslate()
  const isOnWay = useCubitState(chat, (state) => state.isOnWay)
  return (
    // Appears with a delay, so that it is not shown if loading is quick.
    <Fade in={isOnWay} unmountOnExit style={{ transitionDelay: isOnWay ? '300ms' : '0ms' }}>
      <LinearProgress
        aria-label={translate.get('label.loading')}
        sx={{ position: 'absolute', insetInline: 0, top: 0, zIndex: 2, height: 3 }}
      />
    </Fade>
  )
}
