import { Box } from '@mui/material'
import { withAlpha } from '@/core/theme/colors'

/** Shows that a sheet can be dragged down. */
export function SheetHandle() {
  return (
    <Box
      sx={({ roles }) => ({
        width: 32,
        height: 4,
        margin: '22px auto',
        borderRadius: '2px',
        backgroundColor: withAlpha(roles.onSurfaceVariant, 0.4),
      })}
    />
  )
}
