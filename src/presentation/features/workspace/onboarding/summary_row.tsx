/*
 * Puts a label and its value on a common baseline, with the label taking the free width so that
 * the value sits at the end; a struck value also loses its bold weight.
 */
import { Box, Typography } from '@mui/material'

interface SummaryRowProps {
  label: string
  value: string
  /** Crosses the value out, because another one has replaced it. */
  isStruck?: boolean
}

export function SummaryRow({ label, value, isStruck = false }: SummaryRowProps) {
  return (
    <Box sx={{ display: 'flex', gap: '12px', alignItems: 'baseline' }}>
      <Typography variant="bodyMedium" sx={{ flex: 1 }}>
        {label}
      </Typography>
      <Typography
        variant="bodyMedium"
        component={isStruck ? 's' : 'span'}
        sx={{ fontWeight: isStruck ? 400 : 800, textAlign: 'end' }}
      >
        {value}
      </Typography>
    </Box>
  )
}
