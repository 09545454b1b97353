import { Box, Stack, Typography } from '@mui/material'
import type { ReactNode } from 'react'
import { withAlpha } from '@/core/theme/colors'

/** A tinted box of amounts that belong together. */
export function AmountRows({ children }: { children: ReactNode }) {
  return (
    <Stack
      spacing="8px"
      sx={({ roles }) => ({
        padding: '12px 16px',
        borderRadius: '12px',
        backgroundColor: withAlpha(roles.surfaceContainerHighest, 0.5),
      })}
    >
      {children}
    </Stack>
  )
}

interface AmountRowProps {
  label: string
  amount: string
  isEmphasised?: boolean
}

export function AmountRow({ label, amount, isEmphasised = false }: AmountRowProps) {
  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'baseline', gap: '0 12px' }}>
      <Typography
        variant="bodyMedium"
        sx={({ roles }) => ({
          flex: 1,
          ...(isEmphasised ? { fontWeight: 700 } : { color: roles.onSurfaceVariant }),
        })}
      >
        {label}
      </Typography>
      <Typography
        variant="bodyMedium"
        color={isEmphasised ? 'primary' : undefined}
        sx={{ fontWeight: isEmphasised ? 700 : 600, overflowWrap: 'anywhere' }}
      >
        {amount}
      </Typography>
    </Box>
  )
}
