import {
  type PointerEvent,
  type RefObject,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import type { VirtualizerHandle } from 'virtua'
import { useIsInFront } from '@/platform/navigation/use_is_in_front'
import type { ChatViewModel } from '../models/chat_view_model'

/** In milliseconds: whoever taps so soon after rows have moved has aimed at what stood there before. */
const reaction = 200
/** So long after a touch its click can still come. */
const clickTime = 300
/** So long they stand still at least before they move again. */
const calm = 2_000
/** In pixels. From further down the list, the user does not see what comes first. */
const nearTop = 36

/**
 * The rows of a list whose order changes by itself, for fingers: they move seldom and all at once, never under a finger,
 * and not while the user looks further down or is choosing. A tap right after a movement means the row that was there.
 */
export function useSteadyRows(
  chats: readonly ChatViewModel[],
  list: RefObject<VirtualizerHandle | null>,
  isChoosing: boolean,
) {
  const isWatched = useIsInFront()
  const [standing, setStanding] = useState(chats)
  const rows = useMemo(() => inPlace(standing, chats), [standing, chats])

  const isTouched = useRef(false)
  const aimed = useRef<string | null>(null)
  const movement = useRef<{ time: number; before: readonly ChatViewModel[] }>({
    time: Number.NEGATIVE_INFINITY,
    before: rows,
  })
  const waiting = useRef<ReturnType<typeof setTimeout>>(undefined)

  const settle = () => {
    clearTimeout(waiting.current)
    // Those that have just been read keep their places from now on, too.
    if (rows.length > standing.length) setStanding(rows)
    if (isTouched.current) return
    const isFree = !isWatched || (!isChoosing && (list.current?.scrollOffset ?? 0) <= nearTop)
    const there = new Set(chats)
    const next = isFree ? chats : rows.filter((row) => there.has(row))
    if (isSameOrder(rows, next)) return
    const { time } = movement.current
    // What was deleted goes at once.
    const pause = isWatched && next.length === rows.length ? time + calm - performance.now() : 0
    if (pause > 0) {
      waiting.current = setTimeout(() => latest.current(), Math.min(pause, calm))
      return
    }
    // Nobody can have aimed at what nobody has seen.
    movement.current = { time: Number.POSITIVE_INFINITY, before: isWatched ? rows : next }
    setStanding(next)
  }
  const latest = useRef(settle)
  latest.current = settle
  // biome-ignore lint/correctness/useExhaustiveDependencies: all that decides where the rows belong
  useLayoutEffect(() => latest.current(), [rows, isWatched, isChoosing])
  useEffect(() => () => clearTimeout(waiting.current), [])

  // A movement counts from the moment in which it can be seen.
  // biome-ignore lint/correctness/useExhaustiveDependencies: after each movement
  useEffect(() => {
    let frame = requestAnimationFrame(() => {
      frame = requestAnimationFrame((time) => {
        movement.current.time = Math.min(movement.current.time, time)
      })
    })
    return () => cancelAnimationFrame(frame)
  }, [standing])

  const releasing = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => {
    const release = () => {
      if (!isTouched.current) return
      clearTimeout(releasing.current)
      releasing.current = setTimeout(() => {
        isTouched.current = false
        aimed.current = null
        latest.current()
      }, clickTime)
    }
    // A finger or a mouse can let go anywhere.
    addEventListener('pointerup', release, true)
    addEventListener('pointercancel', release, true)
    return () => {
      clearTimeout(releasing.current)
      removeEventListener('pointerup', release, true)
      removeEventListener('pointercancel', release, true)
    }
  }, [])
  return {
    rows,
    /** The list has come to rest. */
    settle: () => latest.current(),
    /** The chat that was meant with a touch of this row; null when it has just gone. */
    meant: (touched: string) => {
      const meant = aimed.current ?? touched
      return chats.some(({ peerId }) => peerId === meant) ? meant : null
    },
    touches: {
      onPointerDownCapture: ({ currentTarget, clientY, timeStamp }: PointerEvent) => {
        clearTimeout(releasing.current)
        isTouched.current = true
        const { time, before } = movement.current
        const offset = clientY - currentTarget.getBoundingClientRect().top + currentTarget.scrollTop
        const isLate = timeStamp < time + reaction
        aimed.current = (isLate && before[list.current?.findItemIndex(offset) ?? -1]?.peerId) || null
      },
    },
  }
}

/** The chats as they are now, each where it stood; others at the end. Those that are gone keep their place for now. */
function inPlace(standing: readonly ChatViewModel[], chats: readonly ChatViewModel[]) {
  const now = new Map(chats.map((chat) => [chat.peerId, chat]))
  const kept = standing.map((chat) => now.get(chat.peerId) ?? chat)
  for (const { peerId } of standing) now.delete(peerId)
  return [...kept, ...now.values()]
}

const isSameOrder = (a: readonly ChatViewModel[], b: readonly ChatViewModel[]) =>
  a.length === b.length && a.every(({ peerId }, index) => peerId === b[index]?.peerId)
