import { Box } from '@mui/material'
import { keyframes } from '@mui/material/styles'

const turn = keyframes`to { transform: rotate(1turn) }`

/** A tiny clock whose long hand goes round while something is on its way. */
export function AnimatedTimerIcon({ color }: { color: string }) {
  return (
    <Box
      component="svg"
      viewBox="0 0 12 12"
      aria-hidden
      sx={{ width: 12, height: 12, fill: 'none', stroke: color, strokeLinecap: 'round' }}
    >
      <circle cx="6" cy="6" r="5.5" />
      <path d="M6 6V3.8" />
      <Box
        component="path"
        d="M6 6V2.15"
        sx={{ transformOrigin: '50% 50%', animation: `${turn} 1500ms linear infinite` }}
      />
    </Box>
  )
}
