import ChevronRightRounded from '@mui/icons-material/ChevronRightRounded'
import { Box, ButtonBase, type SvgIcon, Switch, Typography } from '@mui/material'
import { type ReactNode, useId } from 'react'
import { withAlpha } from '@/core/theme/colors'

interface SettingsMenuEntry {
  icon: typeof SvgIcon
  title: string
  subtitle?: string
}

/** Leads to a page, or to a choice whose present value is the subtitle. */
export function SettingsMenuTile({ onTap, ...entry }: SettingsMenuEntry & { onTap: () => void }) {
  return (
    <ButtonBase onClick={onTap} sx={rowStyle}>
      <EntryContent {...entry} />
      <ChevronRightRounded sx={({ roles }) => ({ color: roles.outline, '&:dir(rtl)': { scale: '-1 1' } })} />
    </ButtonBase>
  )
}

interface SettingsSwitchTileProps extends SettingsMenuEntry {
  isOn: boolean
  enabled: boolean
  onChanged: (isOn: boolean) => void
}

export function SettingsSwitchTile({ isOn, enabled, onChanged, ...entry }: SettingsSwitchTileProps) {
  const id = useId()
  return (
    <Box component="label" sx={rowStyle}>
      <EntryContent {...entry} id={id} />
      <Switch
        checked={isOn}
        disabled={!enabled}
        onChange={(_, wanted) => onChanged(wanted)}
        slotProps={{ input: { 'aria-labelledby': `${id}title`, 'aria-describedby': `${id}subtitle` } }}
      />
    </Box>
  )
}

function EntryContent({
  icon: Icon,
  title,
  subtitle,
  id = '',
}: SettingsMenuEntry & { id?: string }): ReactNode {
  return (
    <>
      <Box
        sx={({ roles }) => ({
          display: 'grid',
          placeItems: 'center',
          flexShrink: 0,
          width: 42,
          height: 42,
          borderRadius: '50%',
          backgroundColor: withAlpha(roles.primary, 0.08),
          color: roles.primary,
        })}
      >
        <Icon sx={{ fontSize: 20 }} />
      </Box>
      <Box sx={{ flex: 1, minWidth: 0 }}>
        <Typography
          id={id && `${id}title`}
          component="div"
          variant="bodyMedium"
          sx={({ roles }) => ({ fontWeight: 500, color: roles.onSurfaceVariant })}
        >
          {title}
        </Typography>
        {subtitle && (
          <Typography
            id={id && `${id}subtitle`}
            component="div"
            variant="bodyMedium"
            sx={{ marginTop: '4px', fontWeight: 500 }}
          >
            {subtitle}
          </Typography>
        )}
      </Box>
    </>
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
