import { CircularProgress } from '@mui/material'
import {
  type MouseEvent,
  type ReactNode,
  type Ref,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { flushSync } from 'react-dom'
import { useTranslate } from '@/core/texts/translate'
import type { PanelPlace } from '@/platform/navigation/navigator'
import { isPressedByName } from '@/platform/taps/is_pressed_by_name'
import { useHold } from '@/presentation/shared/layout/use_hold'
import { useToday } from '@/presentation/shared/pickers/use_today'
import type { ReadingPlace } from '../conversation/reading_place'
import { placeAt } from '../message_menu/menu_place'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import type { PrivateMessageState } from '../private_message_state'
import { closeGaps } from './close_gaps'
import { DayNames, describeDay, groupByDay } from './message_days'
import { slide, slidOff } from './slide'
import { controls, useMessageKeys } from './use_message_keys'
import { idOf, rowsOf, useRowWindow } from './use_row_window'
import { useScrollingMark } from './use_scrolling_mark'
import { useSwipeToReply } from './use_swipe_to_reply'

export interface ChatViewHandle {
  /** How far the list stands from its newest end, in pixels. */
  readonly offset: number
  /** The largest possible `offset`. */
  readonly greatestOffset: number
  /** The messages that can be seen, newest first. */
  readonly inSight: readonly PrivateMessageViewModel[]
  /** Where the user is reading; null near the newest message, and while no message is in sight. */
  readonly place: ReadingPlace | null
  goToLatest(): void
  /** Shows a message that is in the list. */
  goTo(localId: number, place: 'middle' | 'top'): void
  /** Returns to an earlier place, without an animation. */
  standAt(place: ReadingPlace): void
}

interface ChatViewProps {
  ref: Ref<ChatViewHandle>
  /** Newest first. */
  messages: readonly PrivateMessageViewModel[]
  peerName: string
  canReply: boolean
  renderMessage: (message: PrivateMessageViewModel) => ReactNode
  /** The local id of the message that is highlighted. */
  highlighted: number | undefined
  /**
   * The local id of the message that is being answered or edited: it stays in sight when the on-screen keyboard opens.
   */
  attended: number | undefined
  olderHistory: PrivateMessageState['olderHistory']
  /** `isOwn`: the list has scrolled by itself, not the user. */
  onScroll: (isOwn: boolean) => void
  onReply: (localId: number) => void
  /** Resolves when the menu is closed. */
  openMenu: (localId: number, place: PanelPlace) => Promise<void>
}

/** In pixels from the newest message. If the list is scrolled further up, it stays where it is when the peer writes. */
const nearLatest = 200
const latestEdge = 50

/**
 * Messages, the newest at the bottom, from where the scroll position counts. Further up, the browser's scroll anchoring
 * keeps the visible messages in place when others are added, removed or resized.
 */
export function ChatView({
  ref,
  messages,
  peerName,
  canReply,
  renderMessage,
  highlighted,
  attended,
  olderHistory,
  onScroll,
  onReply,
  openMenu,
}: ChatViewProps) {
  const translate = useTranslate()
  const today = useToday()
  const view = useRef<HTMLDivElement>(null)
  const content = useRef<HTMLDivElement>(null)
  const { window, follow, reach, heightOf } = useRowWindow(messages, view)
  /** The position to which the list has scrolled by itself; null once its scroll event has been handled. */
  const ownPlace = useRef<number | null>(null)
  const height = useRef(0)
  /** The last scroll position while the list had this `height`. */
  const offset = useRef(0)
  const notePlace = ({ scrollTop }: HTMLElement) => {
    ownPlace.current = scrollTop
    offset.current = scrollTop
  }

  const showMenu = async (row: HTMLElement, finger = 0) => {
    const bubble = row.querySelector('.bubble')?.getBoundingClientRect()
    if (!bubble) return
    row.dataset.pressed = 'true'
    await openMenu(idOf(row), placeAt(bubble, row.dataset.side === 'sent' ? 'right' : 'left', finger))
    delete row.dataset.pressed
  }
  const markScrolling = useScrollingMark()
  const swipe = useSwipeToReply(onReply)
  const keys = useMessageKeys(showMenu)
  const hold = useHold((event) => {
    const row = rowAt(event.target)
    // If some text is selected, the user wants the browser's own menu for it.
    if (!row || getSelection()?.toString()) return
    event.preventDefault()
    void showMenu(row, event.clientY)
  })

  const tap = {
    onClick: ({ target, clientY, nativeEvent }: MouseEvent) => {
      if (!(target instanceof Element) || target.closest(controls)) return
      // Screen readers and switches press the row instead of the bubble, and cannot hold it for the menu.
      const isNamed = isPressedByName(nativeEvent)
      const row = isNamed ? target.closest<HTMLElement>('[data-message]') : rowAt(target)
      // A simple tap on a failed message opens the menu, too, so that the user finds the entry that sends it again.
      if (row && (isNamed || row.querySelector('[data-status="failed"]'))) void showMenu(row, clientY)
    },
  }

  const findRow = (localId: number) => view.current?.querySelector(`[data-message="${localId}"]`)

  const findInSight = (): HTMLElement[] => {
    if (!view.current || !content.current) return []
    const { top, bottom } = view.current.getBoundingClientRect()
    // During an animation, rows are measured where they will be at its end.
    const slid = slidOff(content.current)
    return [...rowsOf(view.current)].filter((row) => {
      const place = row.getBoundingClientRect()
      return place.bottom - slid > top && place.top - slid < bottom
    })
  }

  /** Scrolls to another place, with an animation. `direction`: 1 towards newer messages, which come from below. */
  const travel = (direction: 1 | -1, go: (view: HTMLElement) => void) => {
    if (!view.current || !content.current) return
    // Ends running animations, because they would distort the positions that are measured below.
    for (const movement of content.current.getAnimations()) movement.cancel()
    const mark = findInSight()[0]
    const from = mark?.getBoundingClientRect().top ?? 0
    go(view.current)
    notePlace(view.current)
    const distance = mark?.isConnected ? from - mark.getBoundingClientRect().top : direction * Infinity
    slide(content.current, distance)
  }

  const goToLatest = () =>
    travel(1, (list) => {
      reach(0)
      list.scrollTop = 0
      // Renders the rows above as well, because they are visible during the animation.
      flushSync(follow)
    })

  /**
   * Renders a row and scrolls it to its place. Does this twice, because the row moves once its neighbours are rendered
   * and measured.
   */
  const settle = (localId: number, distanceOf: (row: DOMRect, view: DOMRect) => number) => {
    const list = view.current
    const index = messages.findIndex((message) => message.localId === localId)
    if (!list || index < 0) return
    const align = () => {
      const row = findRow(localId)?.getBoundingClientRect()
      if (row) list.scrollTop += distanceOf(row, list.getBoundingClientRect())
    }
    reach(index)
    align()
    flushSync(follow)
    align()
    notePlace(list)
  }

  useImperativeHandle(ref, () => ({
    get offset() {
      return -(view.current?.scrollTop ?? 0)
    },
    get greatestOffset() {
      return view.current ? view.current.scrollHeight - view.current.clientHeight : 0
    },
    get inSight() {
      const ids = new Set(findInSight().map(idOf))
      return messages.slice(window.start, window.end).filter(({ localId }) => ids.has(localId))
    },
    get place() {
      const last = findInSight().at(-1)
      if (!view.current || !content.current || !last || -view.current.scrollTop <= latestEdge) return null
      const end = last.getBoundingClientRect().bottom - slidOff(content.current)
      return { localId: idOf(last), hidden: Math.round(end - view.current.getBoundingClientRect().bottom) }
    },
    goToLatest,
    goTo(localId, place) {
      const index = messages.findIndex((message) => message.localId === localId)
      if (index < 0) return
      travel(index < window.start ? 1 : -1, () =>
        settle(localId, (row, list) => {
          const space = place === 'middle' ? (list.height - row.height) / 2 : topSpace
          return row.top - list.top - space
        }),
      )
    },
    standAt: ({ localId, hidden }) => settle(localId, (row, list) => row.bottom - list.bottom - hidden),
  }))

  // When the on-screen keyboard opens, the last visible messages stay in sight. The browser would keep the upper ones.
  const keepInSight = () => {
    const list = view.current
    if (!list || list.clientHeight === height.current) return
    const isFirst = height.current === 0
    height.current = list.clientHeight
    if (isFirst) return
    list.scrollTop = offset.current
    const row = attended === undefined ? null : findRow(attended)
    if (row) {
      const { top, bottom } = list.getBoundingClientRect()
      const place = row.getBoundingClientRect()
      list.scrollTop -= Math.max(0, Math.min(top + topSpace - place.top, bottom - place.bottom))
    }
    notePlace(list)
    flushSync(follow)
  }
  const resized = useRef(keepInSight)
  resized.current = keepInSight
  useEffect(() => {
    const observer = new ResizeObserver(() => resized.current())
    if (view.current) observer.observe(view.current)
    return () => observer.disconnect()
  }, [])

  const before = useRef(messages)
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs only when the messages change
  useLayoutEffect(() => {
    const earlier = before.current
    before.current = messages
    const [newest] = messages
    const [last] = earlier
    if (!view.current || !content.current || !newest || !last) return
    const offset = -view.current.scrollTop
    if (offset < 1) closeGaps(view.current, earlier, messages, heightOf)
    if (earlier.some(({ localId }) => localId === newest.localId)) return
    if (offset >= 1) {
      // In a microtask, because React does not allow `flushSync` inside of an effect.
      if (newest.isMine || offset <= nearLatest) queueMicrotask(goToLatest)
      return
    }
    const [now, then] = [newest, last].map(({ localId }) => findRow(localId)?.getBoundingClientRect().bottom)
    // If all rows are new, none has an old position from which it could move.
    if (now && then) slide(content.current, now - then + slidOff(content.current))
  }, [messages])

  const wholeHeight = useRef(0)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each can change the height, as that of rows is estimated
  useLayoutEffect(() => {
    const list = view.current
    if (!list || list.scrollHeight === wholeHeight.current) return
    wholeHeight.current = list.scrollHeight
    if (list.scrollTop <= -1) holdStill(list)
  }, [messages, window, olderHistory])

  const days = groupByDay(messages, window.start, window.end)
  const [names] = useState(() => new DayNames())
  const dayNames = names.of(days)
  return (
    <div
      ref={view}
      className="view"
      // A `log` and not a `feed`, because a feed may not contain headings. `aria-live` is off, because messages that
      // are scrolled into view must not be announced.
      role="log"
      aria-live="off"
      aria-label={translate.get('chat.messages')}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls the list and reaches its messages
      tabIndex={0}
      {...swipe}
      {...keys}
      onScroll={({ currentTarget }) => {
        // The list's own scrolling, as in `holdStill`, must not show the heading of the day.
        if (currentTarget.scrollTop !== offset.current) markScrolling(currentTarget)
        if (currentTarget.clientHeight === height.current) offset.current = currentTarget.scrollTop
        follow()
        onScroll(ownPlace.current === view.current?.scrollTop)
        ownPlace.current = null
      }}
    >
      <div ref={content} className="content" {...hold} {...tap}>
        {/* Stays until the history is complete, so that nothing moves when the progress indicator comes or goes. */}
        {olderHistory !== 'complete' && (
          <div className="loading">{olderHistory === 'loading' && <CircularProgress size={20} />}</div>
        )}
        <div className="room" style={{ height: window.roomAbove }} />
        {days.map((day, index) => (
          <section key={dayNames[index]}>
            <h2 className="day" dir="auto">
              <span>{describeDay(day.start, today, translate)}</span>
            </h2>
            {day.messages.map(({ message, isContinued, goesOn }) => (
              <article
                key={message.localId}
                className="row"
                data-message={message.localId}
                data-side={message.isMine ? 'sent' : 'received'}
                data-continued={isContinued}
                data-goes-on={goesOn}
                data-can-reply={canReply && message.messageId !== null}
                data-highlighted={message.localId === highlighted}
                tabIndex={-1}
              >
                <span className="speaker">{message.isMine ? translate.get('label.you') : peerName}</span>
                {renderMessage(message)}
              </article>
            ))}
          </section>
        ))}
        <div className="room" style={{ height: window.roomBelow }} />
      </div>
    </div>
  )
}

/**
 * Keeps the list in place when its length changes at the oldest end. While a finger scrolls, the browser measures the
 * position from that end, so the list would jump. A position that is set explicitly holds.
 */
function holdStill(list: HTMLElement): void {
  const { scrollTop } = list
  list.scrollTop = scrollTop + 1
  list.scrollTop = scrollTop
}

const rowAt = (target: EventTarget) =>
  target instanceof Element && target.closest('.bubble')
    ? target.closest<HTMLElement>('[data-message]')
    : null

/** The space at the top that the heading of the day covers, in pixels. */
const topSpace = 44
