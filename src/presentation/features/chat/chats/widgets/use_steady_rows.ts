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
import { type Attention, firstStanding, inPlace, meantOrder, settle } from './steady_rows'

/** In milliseconds. The click event of a touch can come this long after the finger was lifted. */
const clickTime = 300
/** In pixels: half a row. If the list is scrolled further than this, the user hardly sees its first row. */
const nearTop = 36

/**
 * Keeps rows from moving under a finger when new messages reorder the list. A tap right after a reordering opens the
 * chat that was there before.
 */
export function useSteadyRows(
  chats: readonly ChatViewModel[],
  list: RefObject<VirtualizerHandle | null>,
  isChoosing: boolean,
) {
  const isWatched = useIsInFront()
  const [standing, setStanding] = useState(() => firstStanding(chats))
  const rows = useMemo(() => inPlace(standing.rows, chats), [standing.rows, chats])

  const isTouched = useRef(false)
  const aimed = useRef<string | null>(null)

  const findAttention = (): Attention => {
    if (isTouched.current) return 'touching'
    if (!isWatched) return 'elsewhere'
    return isChoosing || (list.current?.scrollOffset ?? 0) > nearTop ? 'furtherDown' : 'atTop'
  }
  const latest = useRef((_now: number) => {})
  latest.current = (now) => {
    const attention = findAttention()
    setStanding((standing) => settle(standing, chats, attention, now))
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs whenever something changes that decides where the rows belong
  useLayoutEffect(() => latest.current(performance.now()), [rows, isWatched, isChoosing])

  const { restUntil } = standing
  useEffect(() => {
    // A timer can be early by the fraction of a millisecond.
    const end = () => latest.current(Math.max(restUntil, performance.now()))
    const resting = setTimeout(end, restUntil - performance.now())
    return () => clearTimeout(resting)
  }, [restUntil])

  // Notes when a new order has been painted, which can take the page a while.
  useEffect(() => {
    if (!isWatched || standing.seenAt !== Number.POSITIVE_INFINITY) return
    let frame = requestAnimationFrame(() => {
      frame = requestAnimationFrame((seenAt) =>
        setStanding((latest) => (latest === standing ? { ...standing, seenAt } : latest)),
      )
    })
    return () => cancelAnimationFrame(frame)
  }, [standing, isWatched])

  const releasing = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => {
    const release = () => {
      if (!isTouched.current) return
      clearTimeout(releasing.current)
      releasing.current = setTimeout(() => {
        isTouched.current = false
        aimed.current = null
        latest.current(performance.now())
      }, clickTime)
    }
    // The finger or mouse button may be released outside of the list.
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
    /** To be called when the list has stopped scrolling. */
    settle: () => latest.current(performance.now()),
    /** Returns the chat that the user meant by tapping this row; null if that chat has just been deleted. */
    meant: (touched: string) => {
      const meant = aimed.current ?? touched
      return chats.some(({ peerId }) => peerId === meant) ? meant : null
    },
    touches: {
      onPointerDownCapture: ({ currentTarget, clientY, timeStamp }: PointerEvent) => {
        clearTimeout(releasing.current)
        isTouched.current = true
        const order = meantOrder(standing, timeStamp)
        const offset = clientY - currentTarget.getBoundingClientRect().top + currentTarget.scrollTop
        aimed.current = order?.[list.current?.findItemIndex(offset) ?? -1]?.peerId ?? null
      },
    },
  }
}
