import { keyframes, styled } from '@mui/material/styles'

/** A tiny clock with a moving hand, for something that is being sent. It has the colour of the text beside it. */
export function AnimatedTimerIcon({ label }: { label: string }) {
  return (
    <Clock viewBox="0 0 12 12" role="img" aria-label={label}>
      <circle cx="6" cy="6" r="5.5" />
      <path d="M6 6V3.8" />
      <path className="hand" d="M6 6V2.15" />
    </Clock>
  )
}

const turn = keyframes`to { transform: rotate(1turn) }`

const Clock = styled('svg')({
  width: 12,
  height: 12,
  // Takes as much room as the icons that replace the clock later, so that the text beside it does not move.
  margin: '1px 1.5px',
  flexShrink: 0,
  fill: 'none',
  stroke: 'currentColor',
  strokeLinecap: 'round',
  '& .hand': { transformOrigin: '50% 50%', animation: `${turn} 1500ms steps(12) infinite` },
})
