import { Box, CircularProgress } from '@mui/material'
import { type ReactNode, type TouchEvent, useRef, useState } from 'react'
import { shadow } from '@/core/theme/elevation'

interface PullToRefreshProps {
  /** A progress indicator is shown until this has ended. */
  onRefresh: () => Promise<unknown>
  /** Scrolls by itself or with the page around it. */
  children: ReactNode
}

/** How far the finger has to go, in pixels. */
const enough = 96
/**
 * In pixels. Within this distance, the finger's direction does not count, because a thumb seldom moves straight at
 * first.
 */
const slop = 20

/** Content that the user refreshes by pulling it down from its very top. */
export function PullToRefresh({ onRefresh, children }: PullToRefreshProps) {
  const pull = useRef<{ x: number; y: number; at: number; way: number } | null>(null)
  const [pulled, setPulled] = useState(0)
  const [isRefreshing, setRefreshing] = useState(false)

  const begin = ({ touches, target, timeStamp: at }: TouchEvent) => {
    const touch = touches[0]
    const isPull = touches.length === 1 && !isRefreshing && target instanceof Element && isAtTop(target)
    pull.current = touch && isPull ? { x: touch.clientX, y: touch.clientY, at, way: 0 } : null
  }
  const move = ({ touches, timeStamp }: TouchEvent) => {
    const touch = touches[0]
    // Chromium can report the last movement of the previous touch once more.
    const { current } = pull
    if (!current || !touch || timeStamp < current.at) return
    const way = touch.clientY - current.y
    const aside = Math.abs(touch.clientX - current.x)
    // A finger that moves up first is scrolling, and one that moves sideways is turning to another tab.
    const isPull = way > -slop && aside <= Math.max(slop, way)
    if (!isPull) pull.current = null
    current.way = isPull ? Math.max(0, way) : 0
    setPulled(current.way)
  }
  const letGo = async (isMeant: boolean) => {
    // The state `pulled` may be outdated here, because a quick pull ends before that is rendered.
    const way = pull.current?.way ?? 0
    pull.current = null
    setPulled(0)
    if (!isMeant || way < enough) return
    setRefreshing(true)
    await onRefresh().finally(() => setRefreshing(false))
  }
  const shown = isRefreshing ? 1 : Math.min(1, pulled / enough)
  return (
    <Box
      onTouchStart={begin}
      onTouchMove={move}
      onTouchEnd={() => letGo(true)}
      onTouchCancel={() => letGo(false)}
      sx={{ position: 'relative', height: '100%' }}
    >
      {shown > 0 && (
        <Box
          sx={({ roles }) => ({
            position: 'absolute',
            zIndex: 1,
            top: 0,
            left: 'calc(50% - 20px)',
            display: 'grid',
            placeItems: 'center',
            width: 40,
            height: 40,
            borderRadius: '50%',
            backgroundColor: roles.surfaceContainerHigh,
            boxShadow: shadow(2),
          })}
          style={{ translate: `0 ${shown * 56 - 40}px`, opacity: shown }}
        >
          <CircularProgress
            size={24}
            variant={isRefreshing ? 'indeterminate' : 'determinate'}
            value={shown * 100}
          />
        </Box>
      )}
      {children}
    </Box>
  )
}

function isAtTop(touched: Element): boolean {
  for (let view: Element | null = touched; view; view = view.parentElement) {
    if (view.scrollTop > 0) return false
  }
  return true
}
