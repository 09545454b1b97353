import { Box } from '@mui/material'
import { keyframes } from '@mui/material/styles'
import { type ReactNode, useState } from 'react'

const appear = keyframes`from { opacity: 0 }`
const vanish = keyframes`to { opacity: 0 }`

interface CrossFadeProps {
  /** When this changes, the content counts as new and is faded in. */
  id: string
  milliseconds: number
  children: ReactNode
}

/** Fades new content in while the old content fades out in the same place. */
export function CrossFade({ id, milliseconds, children }: CrossFadeProps) {
  const [shown, setShown] = useState({ id, children })
  const [old, setOld] = useState<typeof shown | null>(null)
  if (shown.id !== id) {
    setOld(shown)
    setShown({ id, children })
  }
  const timing = `${milliseconds}ms linear forwards`
  return (
    <Box component="span" sx={{ position: 'relative', display: 'flex', alignItems: 'center', minWidth: 0 }}>
      <Box
        component="span"
        key={id}
        sx={{ display: 'flex', minWidth: 0, animation: old && `${appear} ${timing}` }}
      >
        {children}
      </Box>
      {old && (
        <Box
          component="span"
          key={`old ${old.id}`}
          aria-hidden
          onAnimationEnd={() => setOld(null)}
          sx={{
            position: 'absolute',
            insetInlineStart: 0,
            whiteSpace: 'nowrap',
            animation: `${vanish} ${timing}`,
          }}
        >
          {old.children}
        </Box>
      )}
    </Box>
  )
}
