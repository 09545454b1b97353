import { Box } from '@mui/material'
import { type ReactNode, useLayoutEffect, useRef } from 'react'

/** A single line that is scaled down if it does not fit, instead of being cut off. */
export function ScaleDown({ children }: { children: ReactNode }) {
  const room = useRef<HTMLSpanElement>(null)
  const line = useRef<HTMLSpanElement>(null)
  useLayoutEffect(() => {
    if (!room.current || !line.current) return
    // Also called before the first frame, when the sizes are known. Reading them earlier would cost a layout.
    const observer = new ResizeObserver(() => {
      if (!room.current || !line.current) return
      const scale = Math.min(1, room.current.clientWidth / line.current.offsetWidth)
      line.current.style.scale = scale < 1 ? String(scale) : ''
    })
    observer.observe(room.current)
    observer.observe(line.current)
    return () => observer.disconnect()
  }, [])
  return (
    <Box ref={room} component="span" sx={{ display: 'flex', minWidth: 0, overflow: 'hidden' }}>
      <Box ref={line} component="span" sx={{ flex: 'none', whiteSpace: 'nowrap', transformOrigin: 'left' }}>
        {children}
      </Box>
    </Box>
  )
}
