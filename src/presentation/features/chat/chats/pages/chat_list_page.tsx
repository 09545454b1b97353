import AddCommentRounded from '@mui/icons-material/AddCommentRounded'
import CloseRounded from '@mui/icons-material/CloseRounded'
import { Fab, IconButton } from '@mui/material'
import { type ReactNode, useRef } from 'react'
import { formatNumber } from '@/core/formats/format_number'
import { useTranslate } from '@/core/texts/translate'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { wait } from '@/platform/promises/wait'
import { useCubitState, useEffects, useOwned } from '@/platform/state_holders/hooks'
import { AppRetryBottomSheet } from '@/presentation/shared/feedback/app_retry_bottom_sheet'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { guidePage, guideStep } from '@/presentation/shared/guide/guide_marks'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { PullToRefresh } from '@/presentation/shared/layout/pull_to_refresh'
import { ProfileRefreshScope } from '@/presentation/shared/profile/refresh/profile_refresh_scope'
import type { ChatCubit } from '../chat_cubit'
import { confirmChatDeletion, confirmClearingHistory } from '../widgets/chat_delete_confirmation'
import { ChatList } from '../widgets/chat_list'
import { ChatListLoading } from '../widgets/chat_list_loading'
import { ChatListPlaceholder } from '../widgets/chat_list_placeholder'
import { ChatSelectionActions } from '../widgets/chat_selection_actions'
import { useChatSelection } from '../widgets/use_chat_selection'

interface ChatListPageProps {
  createCubit: () => ChatCubit
  /** Shown at the beginning of the app bar. */
  leading: ReactNode
  /** Shown at the end of the app bar: the state of the connection, and warnings. */
  actions: ReactNode
  openChat: (peerId: string) => void
  /** Opens the search for people to write to. */
  openSearch: () => void
}

/** The conversations of the account on screen. */
export function ChatListPage({ createCubit, leading, actions, openChat, openSearch }: ChatListPageProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const cubit = useOwned(createCubit)
  const { status, chats, busyPeerIds, undecidedPeerIds, hasMore } = useCubitState(cubit)
  const isRetryOffered = useRef(false)
  useEffects(cubit, async ({ messageKey, retry }) => {
    const message = translate.get(messageKey)
    if (!retry) return SnackBarHelper.show(message, { type: 'error' })
    // Scrolling on causes the same error again and again, so only one sheet is shown at a time.
    if (isRetryOffered.current) return
    isRetryOffered.current = true
    await AppRetryBottomSheet.show(navigator, { offline: false, message, onRetry: retry })
    isRetryOffered.current = false
  })
  const { selected, peerIds, toggle, end } = useChatSelection(chats)
  const isSelecting = peerIds !== null

  const refresh = async () => {
    void cubit.refresh()
    // The list updates itself. The wait only keeps the progress indicator visible for a moment.
    await wait(800)
  }
  const remove = async (removeConversation: boolean) => {
    const ask = removeConversation ? confirmChatDeletion : confirmClearingHistory
    const forEveryone = await ask(navigator)
    if (forEveryone === undefined) return
    for (const { peerId } of selected) void cubit.delete(peerId, { forEveryone, removeConversation })
    end()
  }
  const unread = selected.filter(({ unreadMessageCount }) => unreadMessageCount > 0)
  const markAsRead = () => {
    for (const { peerId } of unread) void cubit.markAsRead(peerId)
    end()
  }

  const bar = isSelecting
    ? {
        title: `${formatNumber(selected.length, translate.language)} ${translate.get('label.selected')}`,
        leading: (
          <IconButton aria-label={translate.get('label.close')} onClick={end}>
            <CloseRounded />
          </IconButton>
        ),
        actions: (
          <ChatSelectionActions
            onMarkAsRead={unread.length > 0 ? markAsRead : undefined}
            onClearHistory={() => remove(false)}
            onDelete={() => remove(true)}
          />
        ),
      }
    : { title: translate.get('label.chats'), leading, actions }
  return (
    <AppScaffold
      {...guidePage('chats', {
        isReady: status !== 'loading' && !isSelecting,
        // The guide skips its step about rows only if the list is really empty. After an error, rows can still appear.
        without: status === 'success' && chats.length === 0 ? ['chats.row'] : [],
      })}
      fixed
      {...bar}
      floating={
        !isSelecting && (
          <Fab
            {...guideStep('chats.create')}
            color="primary"
            aria-label={translate.get('label.search_people')}
            onClick={openSearch}
          >
            <AddCommentRounded />
          </Fab>
        )
      }
    >
      <ProfileRefreshScope>
        <PullToRefresh onRefresh={refresh}>
          {status === 'loading' ? (
            <ChatListLoading />
          ) : chats.length > 0 ? (
            <ChatList
              chats={chats}
              busyPeerIds={busyPeerIds}
              undecidedPeerIds={undecidedPeerIds}
              hasMore={hasMore}
              selected={peerIds}
              onTap={isSelecting ? toggle : openChat}
              onHold={toggle}
              onEndNear={cubit.loadMore}
            />
          ) : (
            <ChatListPlaceholder status={status} onRetry={refresh} />
          )}
        </PullToRefresh>
      </ProfileRefreshScope>
    </AppScaffold>
  )
}
