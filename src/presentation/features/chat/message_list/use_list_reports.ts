import { type RefObject, useCallback, useEffect, useRef } from 'react'
import { useIsInFront } from '@/platform/navigation/use_is_in_front'
import { useCubitState } from '@/platform/state_holders/hooks'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import type { ChatViewHandle } from './chat_view'
import type { MessageListChat } from './message_list_chat'

/** In pixels from the newest message. If the list is scrolled further up, the user is looking at older messages. */
const nearLatest = 200
const latestEdge = 50
/**
 * In pixels from the oldest message. The next page is loaded this early, so that even fast scrolling does not reach the
 * end.
 */
const readAhead = 3000
/** In milliseconds. The visible messages are reported at most this often. */
const glance = 120

/**
 * Tells the chat the scroll position and the visible messages, and loads older ones before the list ends. Returns the
 * handler for scrolling. `isInteractive` is false while the messages are blurred.
 */
export function useListReports(
  chat: MessageListChat,
  view: RefObject<ChatViewHandle | null>,
  isInteractive: boolean,
) {
  const isInFront = useIsInFront() && isInteractive
  const messages = useCubitState(chat, (state) => state.messages)
  const wasAtEdge = useRef(true)
  const looking = useRef<ReturnType<typeof setTimeout>>(undefined)
  /**
   * The messages that scrolling has shown since the last report, by local id: fast scrolling passes several screens in
   * that time. Noted only while there are unread messages.
   */
  const passed = useRef(new Set<number>())

  const reportSight = useCallback(() => {
    if (!isInFront || looking.current) return
    looking.current = setTimeout(() => {
      looking.current = undefined
      const { current: list } = view
      if (!list) return
      const inSight = new Set(list.inSight.map(({ localId }) => localId))
      // A timed message must still be on screen: seeing it starts its timer, so the user must be able to read it.
      const isSeen = ({ localId, ttlSeconds }: PrivateMessageViewModel) =>
        inSight.has(localId) || (ttlSeconds === null && passed.current.has(localId))
      const runs = runsOf(chat.state.messages, isSeen)
      passed.current.clear()
      if (runs.length === 0) return
      chat.observeVisible(runs)
      chat.keepPlace(list.place)
    }, glance)
  }, [chat, view, isInFront])
  // biome-ignore lint/correctness/useExhaustiveDependencies: after a change of the messages, others may be visible
  useEffect(() => {
    reportSight()
    return () => {
      clearTimeout(looking.current)
      looking.current = undefined
    }
  }, [reportSight, messages])

  useFullView(chat, view)

  return (isOwn: boolean) => {
    const { current: list } = view
    if (!list) return
    const { offset, greatestOffset } = list
    const isScrollUp = offset > nearLatest
    if (isScrollUp !== chat.state.isScrollUp) chat.setScrolledUp(isScrollUp)
    const isAtEdge = offset <= latestEdge
    if (isAtEdge && !wasAtEdge.current && !isOwn && isInFront) chat.reachLatest()
    wasAtEdge.current = isAtEdge
    if (greatestOffset - offset < readAhead && chat.state.olderHistory === 'more') chat.loadOlder()
    if (isInFront && chat.state.unreadCount > 0)
      for (const { localId } of list.inSight) passed.current.add(localId)
    reportSight()
  }
}

/** Returns the messages for which `isMeant` is true, in runs of messages that directly follow each other. */
function runsOf(
  messages: readonly PrivateMessageViewModel[],
  isMeant: (message: PrivateMessageViewModel) => boolean,
): PrivateMessageViewModel[][] {
  const runs: PrivateMessageViewModel[][] = [[]]
  for (const message of messages) {
    if (isMeant(message)) runs.at(-1)?.push(message)
    else if (runs.at(-1)?.length) runs.push([])
  }
  return runs.filter(({ length }) => length > 0)
}

/** Loads older messages until they fill the view, because the user cannot scroll before that. */
function useFullView(chat: MessageListChat, view: RefObject<ChatViewHandle | null>) {
  const messages = useCubitState(chat, (state) => state.messages)
  const olderHistory = useCubitState(chat, (state) => state.olderHistory)
  // biome-ignore lint/correctness/useExhaustiveDependencies: after a change of the messages, there may be room for more
  useEffect(() => {
    if (olderHistory === 'more' && view.current?.greatestOffset === 0) chat.loadOlder()
  }, [chat, view, messages, olderHistory])
}
