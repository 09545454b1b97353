/*
 * Renders an option as a button that is marked as pressed when selected. The tile keeps no state:
 * the caller passes `selected` and changes it in `onTap`. An error of the surrounding form field
 * reaches it through `useFieldErrorId`, and `tileColors` picks the colours.
 */
import CheckCircleRounded from '@mui/icons-material/CheckCircleRounded'
import { ButtonBase, type SvgIcon, Typography } from '@mui/material'
import type { ColorRoles } from '@/core/theme/color_roles'
import { withAlpha } from '@/core/theme/colors'
import { fieldErrorColor } from '@/core/theme/components/inputs'
import { useFieldErrorId } from './app_form_field'

interface AppChoiceTileProps {
  label: string
  icon?: typeof SvgIcon
  selected: boolean
  enabled?: boolean
  /**
   * Adds a check mark, but only while the tile is selected.
   */
  showCheck?: boolean
  onTap: () => void
}

/** One of a few options that are all visible at once. */
export function AppChoiceTile({
  label,
  icon: Icon,
  selected,
  enabled = true,
  showCheck = false,
  onTap,
}: AppChoiceTileProps) {
  // One value serves two purposes: it links the tile to the error's text for screen readers, and
  // its presence draws the red border.
  const errorId = useFieldErrorId()
  return (
    <ButtonBase
      disabled={!enabled}
      aria-pressed={selected}
      aria-describedby={errorId}
      onClick={onTap}
      sx={({ roles }) => ({
        width: '100%',
        minWidth: 0,
        height: 48,
        padding: '0 8px',
        border: errorId && `1px solid ${fieldErrorColor}`,
        borderRadius: '12px',
        transition: 'background-color 180ms ease-out',
        ...tileColors(roles, enabled, selected),
      })}
    >
      {Icon && <Icon sx={{ fontSize: 20, marginInlineEnd: '4px' }} />}
      <Typography
        variant="bodyMedium"
        component="span"
        noWrap
        sx={{ fontWeight: selected ? 700 : 500, color: 'inherit' }}
      >
        {label}
      </Typography>
      {showCheck && selected && <CheckCircleRounded sx={{ fontSize: 16, marginInlineStart: '8px' }} />}
    </ButtonBase>
  )
}

function tileColors(roles: ColorRoles, enabled: boolean, selected: boolean) {
  // Comes first, so a disabled tile has the same colours whether it is selected or not. Its bolder
  // label and the optional check mark still show the selection.
  if (!enabled) {
    return {
      color: withAlpha(roles.onSurface, 0.38),
      backgroundColor: withAlpha(roles.surfaceContainerHighest, 0.25),
    }
  }
  return selected
    ? { color: roles.onSecondaryContainer, backgroundColor: roles.secondaryContainer }
    : { color: roles.onSurfaceVariant, backgroundColor: withAlpha(roles.surfaceContainerHighest, 0.45) }
}
