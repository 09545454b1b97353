import { Box, Typography } from '@mui/material'
import type { ReactNode } from 'react'
import { fieldErrorColor } from '@/core/theme/components/inputs'
import { useFieldErrorId } from './app_form_field'

interface AppFieldLabelProps {
  text: string
  /** Lets the field refer to this label by `aria-labelledby`. */
  id?: string
  trailing?: ReactNode
}

/** The label above a field that does not show one itself. */
export function AppFieldLabel({ text, id, trailing }: AppFieldLabelProps) {
  const isWrong = useFieldErrorId() !== undefined
  return (
    <Box sx={{ display: 'flex', alignItems: 'center' }}>
      <Typography
        id={id}
        variant="labelLarge"
        sx={({ roles }) => ({ flex: 1, color: isWrong ? fieldErrorColor : roles.onSurface })}
      >
        {text}
      </Typography>
      {trailing}
    </Box>
  )
}
