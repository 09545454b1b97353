import { Box } from '@mui/material'
import { withAlpha } from '@/core/theme/colors'

/** A country's dial code, written from left to right in every language. */
export function DialCodeChip({ dialCode }: { dialCode: string }) {
  return (
    <Box
      component="span"
      dir="ltr"
      sx={({ roles, typography }) => ({
        ...typography.labelLarge,
        flexShrink: 0,
        padding: '4px 10px',
        borderRadius: '8px',
        backgroundColor: withAlpha(roles.primary, 0.1),
        color: roles.primary,
      })}
    >
      {dialCode}
    </Box>
  )
}
