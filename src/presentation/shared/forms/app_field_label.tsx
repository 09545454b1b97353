import { Box, Typography } from '@mui/material'
import type { ReactNode } from 'react'
import { fieldErrorColor } from '@/core/theme/components/inputs'
import { useFieldErrorId } from './app_form_field'

interface AppFieldLabelProps {
  text: string
  /** For the field that the caption names. */
  id?: string
  trailing?: ReactNode
}

/** The caption above a field that has none of its own. */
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
