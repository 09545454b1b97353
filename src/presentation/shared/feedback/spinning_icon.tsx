import type { SvgIcon } from '@mui/material'
import { keyframes } from '@mui/material/styles'

const spin = keyframes`to { transform: rotate(-1turn) }`

/** A small icon that turns anticlockwise, in the direction of the arrows in the icon for synchronisation. */
export function SpinningIcon({ icon: Icon, color }: { icon: typeof SvgIcon; color?: string }) {
  return <Icon sx={{ fontSize: 16, color, animation: `${spin} 2s linear infinite` }} />
}
