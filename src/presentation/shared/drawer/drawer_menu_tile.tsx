import { Badge, Box, ListItemButton, type SvgIcon, Typography } from '@mui/material'
import type { ReactNode } from 'react'

interface DrawerMenuTileProps {
  label: string
  /** Cut off after one line. */
  subtitle?: string
  icon: typeof SvgIcon
  /** Shown on the icon: how many things wait for the user behind this row. */
  badge?: string
  trailing?: ReactNode
  onTap: () => void
  /** Whether the section that the tile opens and closes is open. Undefined for other tiles. */
  expanded?: boolean
}

/** A row of the drawer. */
export function DrawerMenuTile({
  label,
  subtitle,
  icon: Icon,
  badge,
  trailing,
  onTap,
  expanded,
}: DrawerMenuTileProps) {
  return (
    <ListItemButton
      component="button"
      aria-expanded={expanded}
      aria-description={badge}
      onClick={onTap}
      sx={({ roles }) => ({
        width: '100%',
        minHeight: 48,
        gap: '16px',
        borderRadius: '12px',
        backgroundColor: roles.surfaceContainer,
      })}
    >
      <Badge badgeContent={badge} slotProps={{ badge: { 'aria-hidden': true } }}>
        <Icon color="primary" />
      </Badge>
      <Box component="span" sx={{ flex: 1, minWidth: 0 }}>
        <Typography component="span" variant="bodyMedium" sx={{ display: 'block' }}>
          {label}
        </Typography>
        {subtitle && (
          <Typography
            component="span"
            variant="bodySmall"
            noWrap
            sx={({ roles }) => ({ display: 'block', color: roles.onSurfaceVariant })}
          >
            {subtitle}
          </Typography>
        )}
      </Box>
      {trailing}
    </ListItemButton>
  )
}
