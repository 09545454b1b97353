import ChevronRightRounded from '@mui/icons-material/ChevronRightRounded'
import { Box, ButtonBase, type SvgIcon, Typography } from '@mui/material'
import { withAlpha } from '@/core/theme/colors'
import { mirroredIcon } from '@/core/theme/mirrored_icon'
import { AppShimmer } from '@/presentation/shared/feedback/app_shimmer'
import { IconBadge } from '@/presentation/shared/feedback/icon_badge'
import { SkeletonListTile } from '@/presentation/shared/feedback/skeleton_list_tile'

interface SecurityActionTileProps {
  icon: typeof SvgIcon
  title: string
  subtitle: string
  /** Says that the protection is active. Absent if it is not known to be. */
  activeLabel?: string
  isLoading?: boolean
  onTap: () => void
}

/** A button that opens one of the security settings, and shows whether it is active. */
export function SecurityActionTile({
  icon,
  title,
  subtitle,
  activeLabel,
  isLoading = false,
  onTap,
  ...marks
}: SecurityActionTileProps) {
  if (isLoading) {
    return (
      <AppShimmer>
        <Box sx={{ padding: '16px' }}>
          <SkeletonListTile avatarSize={44} hasSecondLine lastLineWidth={0.6} />
        </Box>
      </AppShimmer>
    )
  }
  const isActive = activeLabel !== undefined
  return (
    <ButtonBase
      {...marks}
      onClick={onTap}
      sx={({ roles }) => ({
        gap: '16px',
        width: '100%',
        padding: '16px',
        borderRadius: '20px',
        backgroundColor: roles.surfaceContainerLow,
        textAlign: 'start',
      })}
    >
      <IconBadge
        icon={icon}
        size={44}
        radius={14}
        sx={({ roles }) => ({
          backgroundColor: isActive ? withAlpha(roles.primary, 0.12) : roles.surfaceContainerHighest,
          color: isActive ? roles.primary : roles.onSurfaceVariant,
        })}
      />
      <Box sx={{ flex: 1, minWidth: 0 }}>
        <Typography component="div" variant="titleSmall">
          {title}
        </Typography>
        <Typography
          component="div"
          variant="bodySmall"
          sx={({ roles }) => ({ color: roles.onSurfaceVariant })}
        >
          {subtitle}
        </Typography>
        {isActive && (
          <Typography
            component="div"
            variant="labelSmall"
            sx={({ roles }) => ({
              display: 'inline-block',
              marginTop: '8px',
              padding: '4px 8px',
              borderRadius: '8px',
              backgroundColor: roles.primaryContainer,
              color: roles.onPrimaryContainer,
            })}
          >
            {activeLabel}
          </Typography>
        )}
      </Box>
      <ChevronRightRounded sx={({ roles }) => ({ color: roles.outline, ...mirroredIcon })} />
    </ButtonBase>
  )
}
