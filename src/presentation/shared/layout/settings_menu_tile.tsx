import ChevronRightRounded from '@mui/icons-material/ChevronRightRounded'
import { Box, ButtonBase, type SvgIcon, Switch, Typography } from '@mui/material'
import { useId } from 'react'
import { withAlpha } from '@/core/theme/colors'
import { mirroredIcon } from '@/core/theme/mirrored_icon'
import { IconBadge } from '@/presentation/shared/feedback/icon_badge'

interface SettingsMenuTileProps {
  icon: typeof SvgIcon
  title: string
  /** The current choice, or another remark. */
  subtitle?: string
  onTap: () => void
}

/** An entry that opens a page or a list of choices. */
export function SettingsMenuTile({ icon, title, subtitle, onTap, ...marks }: SettingsMenuTileProps) {
  return (
    <ButtonBase {...marks} onClick={onTap} sx={rowStyle}>
      <EntryIcon icon={icon} />
      <Box sx={{ flex: 1, minWidth: 0 }}>
        <Typography component="div" variant="bodyMedium" sx={titleStyle}>
          {title}
        </Typography>
        {subtitle && (
          <Typography component="div" variant="bodyMedium" sx={{ marginTop: '4px', fontWeight: 500 }}>
            {subtitle}
          </Typography>
        )}
      </Box>
      <ChevronRightRounded sx={({ roles }) => ({ color: roles.outline, ...mirroredIcon })} />
    </ButtonBase>
  )
}

interface SettingsSwitchTileProps {
  icon: typeof SvgIcon
  title: string
  description: string
  /** The description tells of a problem, such as a refused permission. */
  hasProblem?: boolean
  isOn: boolean
  enabled: boolean
  onChanged: (isOn: boolean) => void
}

export function SettingsSwitchTile({
  icon,
  title,
  description,
  hasProblem = false,
  isOn,
  enabled,
  onChanged,
  ...marks
}: SettingsSwitchTileProps) {
  const titleId = useId()
  const descriptionId = useId()
  return (
    <Box {...marks} component="label" sx={rowStyle}>
      <EntryIcon icon={icon} />
      <Box sx={{ flex: 1, minWidth: 0 }}>
        <Typography id={titleId} component="div" variant="bodyMedium" sx={titleStyle}>
          {title}
        </Typography>
        <Typography
          id={descriptionId}
          component="div"
          variant="bodySmall"
          sx={{ marginTop: '4px', color: hasProblem ? 'error.main' : undefined }}
        >
          {description}
        </Typography>
      </Box>
      <Switch
        checked={isOn}
        disabled={!enabled}
        onChange={(_, wanted) => onChanged(wanted)}
        slotProps={{ input: { 'aria-labelledby': titleId, 'aria-describedby': descriptionId } }}
      />
    </Box>
  )
}

function EntryIcon({ icon }: { icon: typeof SvgIcon }) {
  return (
    <IconBadge
      icon={icon}
      size={42}
      iconSize={20}
      sx={({ roles }) => ({ backgroundColor: withAlpha(roles.primary, 0.08), color: roles.primary })}
    />
  )
}

const rowStyle = {
  display: 'flex',
  alignItems: 'center',
  gap: '12px',
  width: '100%',
  padding: '12px 4px',
  borderRadius: '12px',
  textAlign: 'start',
} as const

const titleStyle = { fontWeight: 500, color: 'text.secondary' } as const
