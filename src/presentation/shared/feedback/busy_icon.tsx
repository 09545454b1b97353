import { CircularProgress, type SvgIcon } from '@mui/material'

interface BusyIconProps {
  icon: typeof SvgIcon
  isBusy: boolean
  size?: number
}

/** A button's icon. While the button's action is running, a spinner replaces it. */
export function BusyIcon({ icon: Icon, isBusy, size = 20 }: BusyIconProps) {
  return isBusy ? <CircularProgress aria-hidden size={size} thickness={4.4} /> : <Icon />
}
