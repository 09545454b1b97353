import { Box } from '@mui/material'
import { keyframes } from '@mui/material/styles'

const period = 1100
const rise = 'cubic-bezier(0.39, 0.58, 0.57, 1)'
const fall = 'cubic-bezier(0.43, 0, 0.61, 0.42)'

// Each dot moves along the upper half of a sine wave, then rests.
const wave = keyframes`
  0% { opacity: 0.35; transform: none; animation-timing-function: ${rise} }
  25% { opacity: 1; transform: translateY(-2.7px); animation-timing-function: ${fall} }
  50%, 100% { opacity: 0.35; transform: none }
`

/** Three dots that rise one after the other, in the direction of reading. */
export function AnimatedEllipsis({ color }: { color: string }) {
  return (
    <Box aria-hidden sx={{ display: 'inline-flex', gap: '2.5px', alignItems: 'end', height: 5.7, color }}>
      {[0, 1, 2].map((dot) => (
        <Box
          key={dot}
          sx={{
            width: 3,
            height: 3,
            borderRadius: '50%',
            backgroundColor: 'currentColor',
            animation: `${wave} ${period}ms infinite`,
            animationDelay: `${(dot / 3 - 1) * period}ms`,
          }}
        />
      ))}
    </Box>
  )
}
