import { IconButton, type SvgIcon } from '@mui/material'
import type { ButtonHTMLAttributes, Ref } from 'react'

interface RoundActionProps extends ButtonHTMLAttributes<HTMLButtonElement> {
  ref?: Ref<HTMLButtonElement>
  icon: typeof SvgIcon
  label: string
}

/** A button beside the text field. */
export function RoundAction({ icon: Icon, label, color: _, ...button }: RoundActionProps) {
  return (
    <IconButton
      {...button}
      title={label}
      aria-label={label}
      sx={({ roles }) => ({
        width: 48,
        height: 48,
        flexShrink: 0,
        backgroundColor: roles.primary,
        color: roles.onPrimary,
        '&:hover': { backgroundColor: roles.primary },
        '&[aria-disabled=true]': { opacity: 0.38 },
        '&.Mui-focusVisible': { outline: `2px solid ${roles.primary}`, outlineOffset: 2 },
      })}
    >
      <Icon />
    </IconButton>
  )
}
