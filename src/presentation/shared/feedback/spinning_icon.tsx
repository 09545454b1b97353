import type { SvgIcon } from '@mui/material'
import { keyframes } from '@mui/material/styles'

const spin = keyframes`to { transform: rotate(-1turn) }`

/** A small glyph that turns backwards, as the arrows of "synchronising" do. */
export function SpinningIcon({ icon: Icon, color }: { icon: typeof SvgIcon; color?: string }) {
  return <Icon sx={{ fontSize: 16, color, animation: `${spin} 2s linear infinite` }} />
}
