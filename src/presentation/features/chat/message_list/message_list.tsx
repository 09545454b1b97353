import WavingHandRounded from '@mui/icons-material/WavingHandRounded'
import { Box } from '@mui/material'
import { type ReactNode, useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { useHasStayed } from '@/platform/navigation/in_sight'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useCubitState, useEffects } from '@/platform/state_holders/hooks'
import { AppRetryFeedback } from '@/presentation/shared/feedback/app_retry_feedback'
import { IconBadge } from '@/presentation/shared/feedback/icon_badge'
import { useProfile } from '@/presentation/shared/profile/observation/use_profile'
import { MessageBubble } from '../bubbles/message_bubble'
import { MessageSurface } from '../bubbles/message_surface'
import { useMessageMenu } from '../message_menu/use_message_menu'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import { ChatView, type ChatViewHandle } from './chat_view'
import { LoadingSkeleton } from './loading_skeleton'
import type { MessageListChat } from './message_list_chat'
import { ReplyTargetSheet } from './reply_target_sheet'
import { ScrollToLatestButton } from './scroll_to_latest_button'
import { SpokenArrivals } from './spoken_arrivals'
import { UnreadBadge } from './unread_badge'
import { useListReports } from './use_list_reports'
import { WayProgress } from './way_progress'

interface MessageListProps {
  chat: MessageListChat
  /** False while the messages are blurred, because the peer blocks the user. They do not count as seen then. */
  isInteractive?: boolean
  /** False while there is no composer. */
  canWrite?: boolean
}

/** The messages of an open chat, or why there are none to be seen. It takes all the height that it is given. */
export function MessageList({ chat, isInteractive = true, canWrite = true }: MessageListProps) {
  const status = useCubitState(chat, (state) => state.status)
  const isEmpty = useCubitState(chat, ({ messages }) => messages.length === 0)
  return (
    <Box sx={{ position: 'relative', flex: 1, minHeight: 0, display: 'flex', flexDirection: 'column' }}>
      {status === 'failure' ? (
        <AppRetryFeedback onRetry={() => chat.open()} />
      ) : status !== 'success' ? (
        <LoadingSkeleton />
      ) : isEmpty ? (
        <IconBadge icon={WavingHandRounded} size={96} iconSize={48} sx={{ margin: 'auto' }} />
      ) : (
        <Messages chat={chat} isInteractive={isInteractive} canWrite={canWrite} />
      )}
    </Box>
  )
}

/** Milliseconds for which a message is highlighted after a tap on its quote. */
const highlightTime = 2100

function Messages({ chat, isInteractive, canWrite }: Required<MessageListProps>) {
  const translate = useTranslate()
  const peerName = useProfile(chat.conversation.peerId).profile?.name || translate.get('label.other_user')
  const messages = useCubitState(chat, (state) => state.messages)
  const attended = useCubitState(
    chat,
    (state) => (state.editing?.message ?? state.replyingToMessage)?.localId,
  )
  const olderHistory = useCubitState(chat, (state) => state.olderHistory)
  const view = useRef<ChatViewHandle>(null)
  const report = useListReports(chat, view, isInteractive)
  const [highlighted, setHighlighted] = useState<{ localId: number } | null>(null)

  useEffect(() => {
    if (!highlighted) return
    const waiting = setTimeout(() => setHighlighted(null), highlightTime)
    return () => clearTimeout(waiting)
  }, [highlighted])
  const hasStayed = useHasStayed()
  useEffects(chat, (effect) => {
    if (effect.name === 'scrollToLatest') view.current?.goToLatest()
    if (effect.name === 'showReplyTarget' && hasStayed())
      void navigator.push(() => <ReplyTargetSheet chat={chat} messageId={effect.messageId} />, {
        kind: 'sheet',
        label: translate.get('chat.quote'),
      })
    if (effect.name !== 'showMessage') return
    const isQuoted = effect.as === 'quoted'
    view.current?.goTo(effect.localId, isQuoted ? 'middle' : 'top')
    if (isQuoted) setHighlighted({ localId: effect.localId })
  })
  useLayoutEffect(() => {
    const { openedAt } = chat.state
    // After the chat was cleared, the list is a new one, and no longer scrolled up.
    chat.setScrolledUp(false)
    // In a microtask, because React does not allow `flushSync` inside of an effect.
    if (openedAt) queueMicrotask(() => view.current?.standAt(openedAt))
  }, [chat])
  const navigator = useNavigator()
  const openMenu = useMessageMenu(chat, canWrite)
  const reply = (localId: number) => {
    const message = messages.find((each) => each.localId === localId)
    if (message) chat.reply(message)
  }
  const renderMessage = useCallback(
    (message: PrivateMessageViewModel): ReactNode => <MessageBubble chat={chat} message={message} />,
    [chat],
  )
  return (
    <>
      <MessageSurface>
        <ChatView
          ref={view}
          messages={messages}
          peerName={peerName}
          canReply={canWrite}
          highlighted={highlighted?.localId}
          attended={attended}
          renderMessage={renderMessage}
          olderHistory={olderHistory}
          onScroll={report}
          onReply={reply}
          openMenu={openMenu}
        />
      </MessageSurface>
      <SpokenArrivals chat={chat} peerName={peerName} />
      <WayProgress chat={chat} />
      <UnreadBadge chat={chat} />
      <ScrollToLatestButton chat={chat} />
    </>
  )
}
