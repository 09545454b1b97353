import MarkChatUnreadOutlined from '@mui/icons-material/MarkChatUnreadOutlined'
import { ButtonBase, Zoom } from '@mui/material'
import { useRef } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { ChatTheme } from '@/core/theme/chat_theme'
import { useCubitState } from '@/platform/state_holders/hooks'
import { describeUnread } from '../describe_unread'
import type { MessageListChat } from './message_list_chat'

/** How many messages were not seen yet; leads to the first of them. */
export function UnreadBadge({ chat }: { chat: MessageListChat }) {
  const translate = useTranslate()
  const unreadCount = useCubitState(chat, (state) => state.unreadCount)
  // The badge keeps its last number while it disappears.
  const latest = useRef(unreadCount)
  if (unreadCount > 0) latest.current = unreadCount
  const { figures, words } = describeUnread(latest.current, translate)
  return (
    // Appears with a delay, because messages that are read as they arrive should not show the badge.
    <Zoom in={unreadCount > 0} unmountOnExit style={{ transitionDelay: unreadCount > 0 ? '500ms' : '0ms' }}>
      <ButtonBase
        onClick={() => chat.showFirstUnread()}
        aria-label={words}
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
        {figures}
      </ButtonBase>
    </Zoom>
  )
}
