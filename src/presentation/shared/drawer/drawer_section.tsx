import KeyboardArrowDownRounded from '@mui/icons-material/KeyboardArrowDownRounded'
import { Box, Collapse, type SvgIcon } from '@mui/material'
import type { ReactNode } from 'react'
import { DrawerMenuTile } from './drawer_menu_tile'

interface DrawerSectionProps {
  label: string
  icon: typeof SvgIcon
  expanded: boolean
  onToggle: () => void
  children: ReactNode
}

/** A group of the drawer that expands below its heading. */
export function DrawerSection({ label, icon, expanded, onToggle, children }: DrawerSectionProps) {
  return (
    <div>
      <DrawerMenuTile
        label={label}
        icon={icon}
        expanded={expanded}
        onTap={onToggle}
        trailing={
          <KeyboardArrowDownRounded
            sx={{ rotate: expanded ? '180deg' : 'none', transition: 'rotate 200ms linear' }}
          />
        }
      />
      <Collapse in={expanded} timeout={200} unmountOnExit>
        <Box sx={{ paddingTop: '4px' }}>{children}</Box>
      </Collapse>
    </div>
  )
}
