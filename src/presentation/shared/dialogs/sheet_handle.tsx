import { Box } from '@mui/material'
import { withAlpha } from '@/core/theme/colors'

/** The grip at the free edge of a sheet. `isAtFoot`: at the bottom, for a sheet that comes from above. */
export function SheetHandle({ isAtFoot = false }) {
  return (
    <Box
      sx={({ roles }) => ({
        width: isAtFoot ? 48 : 32,
        height: 4,
        margin: isAtFoot ? '12px auto' : '22px auto',
        borderRadius: '2px',
        backgroundColor: withAlpha(roles.onSurfaceVariant, 0.4),
      })}
    />
  )
}
