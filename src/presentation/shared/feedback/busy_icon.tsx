import { CircularProgress, type SvgIcon } from '@mui/material'

interface BusyIconProps {
  icon: typeof SvgIcon
  isBusy: boolean
  size?: number
}

/** A button's icon, which makes way for a spinner while the button's work goes on. */
export function BusyIcon({ icon: Icon, isBusy, size = 20 }: BusyIconProps) {
  return isBusy ? <CircularProgress aria-hidden size={size} thickness={4.4} /> : <Icon />
}
