import { type RefObject, useCallback, useEffect, useRef } from 'react'
import { useIsInFront } from '@/platform/navigation/use_is_in_front'
import { useCubitState } from '@/platform/state_holders/hooks'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import type { ChatViewHandle } from './chat_view'
import type { ListedChat } from './listed_chat'

/** In pixels. From further away one is looking at older messages. */
const nearLatest = 200
const latestEdge = 50
/** The next page is there before even a fast finger reaches the end of this one. */
const readAhead = 3000
/** In milliseconds: so often at most it is told what stands on screen. */
const glance = 120

/**
 * Tells the chat where its user is in it and what stands on screen, and has more messages brought before the list ends.
 * `isInteractive` is false while the messages cannot be made out.
 */
export function useListReports(
  chat: ListedChat,
  view: RefObject<ChatViewHandle | null>,
  isInteractive: boolean,
) {
  const isInFront = useIsInFront() && isInteractive
  const messages = useCubitState(chat, (state) => state.messages)
  const wasAtEdge = useRef(true)
  const looking = useRef<ReturnType<typeof setTimeout>>(undefined)
  /** The local ids of what was on screen since then: a fast finger passes several screens in that time. */
  const passed = useRef(new Set<number>())

  const reportSight = useCallback(() => {
    if (!isInFront || looking.current) return
    looking.current = setTimeout(() => {
      looking.current = undefined
      const { current: list } = view
      if (!list) return
      const inSight = new Set(list.inSight.map(({ localId }) => localId))
      // The time of a timed message begins only for who has had time to read it.
      const isSeen = ({ localId, ttlSeconds }: PrivateMessageViewModel) =>
        inSight.has(localId) || (ttlSeconds === null && passed.current.has(localId))
      const runs = runsOf(chat.state.messages, isSeen)
      passed.current.clear()
      if (runs.length === 0) return
      chat.observeVisible(runs)
      chat.keepPlace(list.place)
    }, glance)
  }, [chat, view, isInFront])
  // biome-ignore lint/correctness/useExhaustiveDependencies: other messages have come into sight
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

/** Those that are meant, in runs of messages that stand one after the other. */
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

/** Nobody can ask for more by scrolling while the messages leave room. */
function useFullView(chat: ListedChat, view: RefObject<ChatViewHandle | null>) {
  const messages = useCubitState(chat, (state) => state.messages)
  const olderHistory = useCubitState(chat, (state) => state.olderHistory)
  // biome-ignore lint/correctness/useExhaustiveDependencies: with other messages there is other room
  useEffect(() => {
    if (olderHistory === 'more' && view.current?.greatestOffset === 0) chat.loadOlder()
  }, [chat, view, messages, olderHistory])
}
