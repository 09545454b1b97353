import MarkChatUnreadOutlined from '@mui/icons-material/MarkChatUnreadOutlined'
import { ButtonBase, Zoom } from '@mui/material'
import { type RefObject, useEffect, useRef } from 'react'
import { formatNumber } from '@/core/extensions/format_number'
import { useTranslate } from '@/core/texts/translate'
import { ChatTheme } from '@/core/theme/chat_theme'
import { useBlocState } from '@/platform/bloc/hooks'
import { LoadMoreEvent } from '../private_message_event'
import type { ChatViewHandle } from './chat_view'
import type { ListedChat } from './listed_chat'

const most = 99

/** How many messages were not seen yet; leads to the first of them. */
export function UnreadBadge({ chat, view }: { chat: ListedChat; view: RefObject<ChatViewHandle | null> }) {
  const translate = useTranslate()
  const unreadCount = useBlocState(chat, (state) => state.unreadCount)
  const olderHistory = useBlocState(chat, (state) => state.olderHistory)
  const isWaiting = useRef(false)

  const go = () => {
    const { messages } = chat.state
    const unread = messages.filter(({ isMine, seenAt }) => !isMine && seenAt === null)
    isWaiting.current = unread.length < unreadCount && (olderHistory === 'more' || olderHistory === 'loading')
    const first = unread.at(-1)
    if (isWaiting.current) chat.add(new LoadMoreEvent())
    else if (first) view.current?.goTo(first.localId, 'top')
    else view.current?.goToLatest()
  }
  const goOn = useRef(go)
  goOn.current = go
  useEffect(() => {
    if (isWaiting.current && olderHistory !== 'loading') goOn.current()
  }, [olderHistory])

  const { language } = translate
  return (
    // What is read as it arrives is not worth a word.
    <Zoom in={unreadCount > 0} unmountOnExit style={{ transitionDelay: unreadCount > 0 ? '500ms' : '0ms' }}>
      <ButtonBase
        onClick={go}
        aria-label={translate.get('chat.unread', { n: unreadCount })}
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
        {unreadCount > most ? `${formatNumber(most, language)}+` : formatNumber(unreadCount, language)}
      </ButtonBase>
    </Zoom>
  )
}
