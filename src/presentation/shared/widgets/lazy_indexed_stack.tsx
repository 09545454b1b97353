import { Box } from '@mui/material'
import { type ReactNode, useState } from 'react'

interface LazyIndexedStackProps {
  index: number
  pages: readonly (() => ReactNode)[]
}

/** Shows one of several pages. Each comes into being when it is first shown and stays alive from then on. */
export function LazyIndexedStack({ index, pages }: LazyIndexedStackProps) {
  const [visited, setVisited] = useState<ReadonlySet<number>>(new Set([index]))
  if (!visited.has(index)) setVisited(new Set(visited).add(index))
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
              {build()}
            </Box>
          ),
      )}
    </Box>
  )
}
