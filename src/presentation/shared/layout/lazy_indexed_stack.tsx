import { Box } from '@mui/material'
import { type ReactNode, useEffect, useState } from 'react'
import { HideablePart } from '@/platform/navigation/in_sight'
import { whenQuiet } from '@/platform/navigation/when_quiet'

interface LazyIndexedStackProps {
  index: number
  pages: readonly (() => ReactNode)[]
  /** A page that is created as soon as the browser is idle, so that it opens quickly later. */
  next?: number
}

/** Shows one of several pages. Each is created when it is first shown, and stays mounted from then on. */
export function LazyIndexedStack({ index, pages, next }: LazyIndexedStackProps) {
  const [visited, setVisited] = useState<ReadonlySet<number>>(new Set([index]))
  if (!visited.has(index)) setVisited(new Set(visited).add(index))
  useEffect(() => {
    if (next === undefined) return
    return whenQuiet(() => setVisited((before) => new Set(before).add(next)))
  }, [next])
  return (
    <Box sx={{ position: 'relative', height: '100%', overflow: 'hidden' }}>
      {pages.map(
        (build, page) =>
          visited.has(page) && (
            <Box
              // biome-ignore lint/suspicious/noArrayIndexKey: the place in the stack is the page's identity
              key={page}
              inert={page !== index}
              sx={{ position: 'absolute', inset: 0, visibility: page === index ? 'inherit' : 'hidden' }}
            >
              <HideablePart isHidden={page !== index}>{build()}</HideablePart>
            </Box>
          ),
      )}
    </Box>
  )
}
