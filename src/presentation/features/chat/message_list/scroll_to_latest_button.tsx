import ArrowDownwardRounded from '@mui/icons-material/ArrowDownwardRounded'
import { Fab, Zoom } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { ChatTheme } from '@/core/theme/chat_theme'
import { useCubitState } from '@/platform/state_holders/hooks'
import type { MessageListChat } from './message_list_chat'

/** Leads back to the newest message. Shown while the list is scrolled up. */
export function ScrollToLatestButton({ chat }: { chat: MessageListChat }) {
  const translate = useTranslate()
  const isScrollUp = useCubitState(chat, (state) => state.isScrollUp)
  const text = translate.get('chat.scrollToLatest')
  return (
    <Zoom in={isScrollUp} unmountOnExit>
      <Fab
        size="small"
        title={text}
        aria-label={text}
        onClick={() => chat.goToLatest()}
        sx={{
          position: 'absolute',
          right: 12,
          bottom: 12,
          zIndex: 2,
          color: ChatTheme.widgetIconColor,
          ...ChatTheme.scrollButtonDecoration,
        }}
      >
        <ArrowDownwardRounded />
      </Fab>
    </Zoom>
  )
}
