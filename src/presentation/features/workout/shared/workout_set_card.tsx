import { Box, Stack, Typography } from '@mui/material'
import type { ReactNode } from 'react'
import type { ColorRoles } from '@/core/theme/color_roles'

interface WorkoutSetCardProps {
  title: string
  /** Shown after the title. */
  actions?: ReactNode
  /** The rows of the set: `WorkoutSetCardRow`. */
  children: ReactNode
  /** Shown below the rows. */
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

/** The background of rows and metrics, which are shown on cards. */
export const tileColor = (roles: ColorRoles): string =>
  `color-mix(in srgb, ${roles.secondaryContainer} 18%, ${roles.surfaceContainerLow})`

/** One row of a set. `isDense`: without padding, because the content has its own. */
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
