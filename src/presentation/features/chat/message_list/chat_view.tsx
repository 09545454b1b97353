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
  /** How far back one could scroll. */
  readonly greatestOffset: number
  /** The messages that can be seen, newest first. */
  readonly inSight: readonly PrivateMessageViewModel[]
  /** Null at its newest end. */
  readonly place: ReadingPlace | null
  goToLatest(): void
  /** Shows a message that is in the list. */
  goTo(localId: number, place: 'middle' | 'top'): void
  /** Stands where it stood before, without a movement. */
  standAt(place: ReadingPlace): void
}

interface ChatViewProps {
  ref: Ref<ChatViewHandle>
  /** Newest first. */
  messages: readonly PrivateMessageViewModel[]
  /** Who has written what is not the user's own. */
  peerName: string
  canReply: boolean
  renderMessage: (message: PrivateMessageViewModel) => ReactNode
  /** The local id of a message that shall be noticed. */
  highlighted: number | undefined
  /** The local id of the message that is being answered or edited: it stays in sight. */
  attended: number | undefined
  olderHistory: PrivateMessageState['olderHistory']
  /** `isOwn`: the list has gone there by itself. */
  onScroll: (isOwn: boolean) => void
  onReply: (localId: number) => void
  /** Answers when the menu is closed. */
  openMenu: (localId: number, place: PanelPlace) => Promise<void>
}

/** From further away the list stays where it is when the peer writes. */
const nearLatest = 200
const latestEdge = 50

/**
 * Messages, the newest at the bottom. The view counts its scrolling from there, and the browser itself holds still what
 * is in sight: whatever comes, goes or grows above or below, the list never moves anything under a finger.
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
  /** Where the list has taken itself. */
  const ownPlace = useRef<number | null>(null)
  const height = useRef(0)
  /** Where it stood with that height. */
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
    // Who has selected some words wants what the browser offers for them.
    if (!row || getSelection()?.toString()) return
    event.preventDefault()
    void showMenu(row, event.clientY)
  })

  const tap = {
    onClick: ({ target, clientY, nativeEvent }: MouseEvent) => {
      if (!(target instanceof Element) || target.closest(controls)) return
      // Whoever has named the message need not meet its bubble, and cannot hold it.
      const isNamed = isPressedByName(nativeEvent)
      const row = isNamed ? target.closest<HTMLElement>('[data-message]') : rowAt(target)
      // What can be done about it stands in the menu, and nobody should have to look for that.
      if (row && (isNamed || row.querySelector('[data-status="failed"]'))) void showMenu(row, clientY)
    },
  }

  const findRow = (localId: number) => view.current?.querySelector(`[data-message="${localId}"]`)

  const findInSight = (): HTMLElement[] => {
    if (!view.current || !content.current) return []
    const { top, bottom } = view.current.getBoundingClientRect()
    // Content that slides is measured where it will stand.
    const slid = slidOff(content.current)
    return [...rowsOf(view.current)].filter((row) => {
      const place = row.getBoundingClientRect()
      return place.bottom - slid > top && place.top - slid < bottom
    })
  }

  /** `direction`: 1 towards newer messages, which come from below. */
  const travel = (direction: 1 | -1, go: (view: HTMLElement) => void) => {
    if (!view.current || !content.current) return
    // Places are measured below, and content that still slides is not where it belongs.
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
      // Those above are in sight while it moves.
      flushSync(follow)
    })

  /** Makes the row exist and brings it to its place; its neighbours are measured only then, and move it. */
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

  // With the keyboard the room goes from below, while the browser holds still what stands above.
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
  // biome-ignore lint/correctness/useExhaustiveDependencies: only what is new in the list moves it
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
      // Views must not be made anew while others are on their way in.
      if (newest.isMine || offset <= nearLatest) queueMicrotask(goToLatest)
      return
    }
    const [now, then] = [newest, last].map(({ localId }) => findRow(localId)?.getBoundingClientRect().bottom)
    // Where all is new there is nothing that could have moved.
    if (now && then) slide(content.current, now - then + slidOff(content.current))
  }, [messages])

  const wholeHeight = useRef(0)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each changes it, as rows are seldom as high as was thought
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
      // Its days have headings, which a feed may not hold. What is scrolled into sight is no news.
      role="log"
      aria-live="off"
      aria-label={translate.get('chat.messages')}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: it is scrolled, and its messages are reached, with the keyboard
      tabIndex={0}
      {...swipe}
      {...keys}
      onScroll={({ currentTarget }) => {
        // Where it only holds still, nobody looks for the day.
        if (currentTarget.scrollTop !== offset.current) markScrolling(currentTarget)
        if (currentTarget.clientHeight === height.current) offset.current = currentTarget.scrollTop
        follow()
        onScroll(ownPlace.current === view.current?.scrollTop)
        ownPlace.current = null
      }}
    >
      <div ref={content} className="content" {...hold} {...tap}>
        {/* Its place stays, so that nothing moves when it comes or goes. */}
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
 * While a finger scrolls, the browser knows the list's place from its oldest end: a list that becomes longer or shorter
 * there would throw its reader off by as much. A place that is set holds.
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

/** The day stands there. */
const topSpace = 44
