import { Box } from '@mui/material'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { withAlpha } from '@/core/theme/colors'

/** The height of a row of choice chips, which grows with the user's font size. */
export const choiceRowHeight = 'max(56px, calc(28px + 1.75rem))'

/** A row that scrolls horizontally, above a thin bar that shows how much there is and how far the user has scrolled. */
export function HorizontalScrollIndicator({ children }: { children: ReactNode }) {
  const row = useRef<HTMLDivElement>(null)
  const [{ visible, progress }, setPosition] = useState({ visible: 1, progress: 0 })

  const update = () => {
    if (!row.current) return
    const { scrollWidth, clientWidth, scrollLeft } = row.current
    const extent = scrollWidth - clientWidth
    setPosition({
      visible: scrollWidth > 0 ? clientWidth / scrollWidth : 1,
      // `scrollLeft` is negative in a right-to-left layout.
      progress: extent > 0 ? Math.min(1, Math.abs(scrollLeft) / extent) : 0,
    })
  }
  const latest = useRef(update)
  latest.current = update
  useEffect(() => {
    const observer = new ResizeObserver(() => latest.current())
    if (row.current) observer.observe(row.current)
    if (row.current?.firstElementChild) observer.observe(row.current.firstElementChild)
    return () => observer.disconnect()
  }, [])

  return (
    <Box sx={{ display: 'flex', flexDirection: 'column', height: '100%', minWidth: 0 }}>
      <Box ref={row} onScroll={update} sx={{ flex: 1, overflowX: 'auto', scrollbarWidth: 'none' }}>
        <Box sx={{ width: 'max-content', minWidth: '100%', height: '100%' }}>{children}</Box>
      </Box>
      <Box aria-hidden sx={{ display: 'flex', alignItems: 'center', height: 8 }}>
        {visible < 1 && (
          <Box
            data-testid="horizontal-scroll-indicator"
            sx={({ roles }) => ({
              width: '100%',
              height: 3,
              borderRadius: '3px',
              backgroundColor: withAlpha(roles.outlineVariant, 0.35),
            })}
          >
            <Box
              data-testid="horizontal-scroll-thumb"
              style={{
                width: `max(${visible * 100}%, 24px)`,
                marginInlineStart: `calc((100% - max(${visible * 100}%, 24px)) * ${progress})`,
              }}
              sx={({ roles }) => ({
                height: 3,
                maxWidth: '100%',
                borderRadius: '3px',
                backgroundColor: roles.primary,
              })}
            />
          </Box>
        )}
      </Box>
    </Box>
  )
}
