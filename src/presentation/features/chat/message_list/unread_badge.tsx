import MarkChatUnreadOutlined from '@mui/icons-material/MarkChatUnreadOutlined'
import { ButtonBase, Zoom } from '@mui/material'
import { useRef } from 'react'
import { formatNumber } from '@/core/formats/format_number'
import { useTranslate } from '@/core/texts/translate'
import { ChatTheme } from '@/core/theme/chat_theme'
import { useCubitState } from '@/platform/state_holders/hooks'
import type { ListedChat } from './listed_chat'

const most = 99

/** How many messages were not seen yet; leads to the first of them. */
export function UnreadBadge({ chat }: { chat: ListedChat }) {
  const translate = useTranslate()
  const unreadCount = useCubitState(chat, (state) => state.unreadCount)
  // While it goes, it still says what it said.
  const latest = useRef(unreadCount)
  if (unreadCount > 0) latest.current = unreadCount
  const n = latest.current
  const { language } = translate
  return (
    // What is read as it arrives is not worth a word.
    <Zoom in={unreadCount > 0} unmountOnExit style={{ transitionDelay: unreadCount > 0 ? '500ms' : '0ms' }}>
      <ButtonBase
        onClick={() => chat.showFirstUnread()}
        aria-label={translate.get(n > most ? 'chat.many_unread' : 'chat.unread', { n: Math.min(n, most) })}
        sx={({ typography }) => ({
          ...typography.labelMedium,
          position: 'absolute',
          top: 8,
          left: 8,
          zIndex: 2,
          gap: '4px',
          minWidth: 40,
          height: 32,
          padding: '0 10px',
          color: ChatTheme.widgetIconColor,
          ...ChatTheme.unreadCountDecoration,
        })}
      >
        <MarkChatUnreadOutlined sx={{ fontSize: 16 }} />
        {n > most ? `${formatNumber(most, language)}+` : formatNumber(n, language)}
      </ButtonBase>
    </Zoom>
  )
}
