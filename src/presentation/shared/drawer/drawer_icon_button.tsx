import { IconButton, type SvgIcon, Tooltip } from '@mui/material'

interface DrawerIconButtonProps {
  icon: typeof SvgIcon
  label: string
  onTap: () => void
}

export function DrawerIconButton({ icon: Icon, label, onTap }: DrawerIconButtonProps) {
  return (
    <Tooltip title={label}>
      <IconButton
        disableRipple
        onClick={onTap}
        sx={({ roles }) => ({
          minWidth: 44,
          minHeight: 44,
          padding: '12px',
          backgroundColor: roles.surfaceContainerHigh,
          '&:hover': { backgroundColor: roles.surfaceContainerHighest },
        })}
      >
        <Icon sx={{ fontSize: 20 }} />
      </IconButton>
    </Tooltip>
  )
}
