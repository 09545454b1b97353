/*
 * Renders a full-width button with an icon badge, a title, an optional second line and a mark at
 * the end. Two flags change it: one swaps the accent colour, the other blocks the button while its
 * action runs.
 */
import ChevronRightRounded from '@mui/icons-material/ChevronRightRounded'
import { Box, ButtonBase, CircularProgress, type SvgIcon, Typography } from '@mui/material'
import { withAlpha } from '@/core/theme/colors'
import { mirroredIcon } from '@/core/theme/mirrored_icon'
import { IconBadge } from '@/presentation/shared/feedback/icon_badge'

interface ManagementTileProps {
  /**
   * The icon component itself, not an element, so that the badge can render it in its own size.
   */
  icon: typeof SvgIcon
  title: string
  /**
   * The second line is left out when this is missing or empty.
   */
  subtitle?: string
  /** Shows the tile in the colour of errors, for destructive actions. */
  isDangerous?: boolean
  /**
   * Disables the button and replaces the arrow with a spinner, so a second tap cannot start the
   * action again.
   */
  isBusy?: boolean
  onTap: () => void
}

/** A button for one of the actions on the management page. */
export function ManagementTile({
  icon,
  title,
  subtitle,
  isDangerous = false,
  isBusy = false,
  onTap,
}: ManagementTileProps) {
  return (
    <ButtonBase
      onClick={onTap}
      disabled={isBusy}
      sx={{ width: '100%', gap: '16px', padding: '12px 16px', textAlign: 'start' }}
    >
      <IconBadge
        icon={icon}
        size={44}
        iconSize={22}
        radius={14}
        sx={({ roles }) => {
          // One accent serves both parts of the badge: at 10% opacity behind the icon and at full
          // strength for the icon.
          const accent = isDangerous ? roles.error : roles.primary
          return { backgroundColor: withAlpha(accent, 0.1), color: accent }
        }}
      />
      <Box sx={{ flex: 1, minWidth: 0 }}>
        <Typography
          component="div"
          variant="bodyLarge"
          sx={({ roles }) => ({ fontWeight: 500, color: isDangerous ? roles.error : roles.onSurface })}
        >
          {title}
        </Typography>
        {subtitle && (
          <Typography
            component="div"
            variant="bodySmall"
            sx={({ roles }) => ({ color: roles.onSurfaceVariant })}
          >
            {subtitle}
          </Typography>
        )}
      </Box>
      {isBusy ? (
        <CircularProgress size={24} />
      ) : (
        <ChevronRightRounded sx={({ roles }) => ({ color: roles.outline, ...mirroredIcon })} />
      )}
    </ButtonBase>
  )
}
