import { Box, Stack, Typography } from '@mui/material'
import type { ReactNode } from 'react'
import type { ColorRoles } from '@/core/theme/color_roles'

interface WorkoutSetCardProps {
  title: string
  /** Behind the title. */
  actions?: ReactNode
  /** The rows of the set: `WorkoutSetCardRow`. */
  children: ReactNode
  /** Below the rows. */
  footer?: ReactNode
}

/** A set with its rows. */
export function WorkoutSetCard({ title, actions, children, footer }: WorkoutSetCardProps) {
  return (
    <Box
      sx={({ roles }) => ({
        padding: '12px',
        borderRadius: '20px',
        backgroundColor: roles.surfaceContainerHigh,
      })}
    >
      <Box sx={{ display: 'flex', alignItems: 'center', gap: '8px', paddingInline: '4px' }}>
        <Typography variant="titleSmall" component="h3" sx={{ flex: 1, fontWeight: 700 }}>
          {title}
        </Typography>
        {actions}
      </Box>
      <Stack spacing="8px" sx={{ marginTop: '8px' }}>
        {children}
      </Stack>
      {footer && <Box sx={{ marginTop: '8px' }}>{footer}</Box>}
    </Box>
  )
}

/** Of rows and metrics, which stand on cards. */
export const tileColor = (roles: ColorRoles): string =>
  `color-mix(in srgb, ${roles.secondaryContainer} 18%, ${roles.surfaceContainerLow})`

/** One row of a set. `isDense`: it brings its own room. */
export function WorkoutSetCardRow({ isDense = false, children }: { isDense?: boolean; children: ReactNode }) {
  return (
    <Box
      sx={({ roles }) => ({
        padding: isDense ? 0 : '10px',
        borderRadius: '12px',
        backgroundColor: tileColor(roles),
      })}
    >
      {children}
    </Box>
  )
}
