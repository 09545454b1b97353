/*
 * Lays out a row with an icon badge, a title with an optional subtitle below it, and optional
 * trailing content. The text column takes the free space, which pushes the trailing content to the
 * far end, and its `minWidth` of 0 lets it shrink when the row is narrow.
 */
import { Box, type SvgIcon, Typography } from '@mui/material'
import type { ReactNode } from 'react'
import { withAlpha } from '@/core/theme/colors'
import { IconBadge } from '@/presentation/shared/feedback/icon_badge'

interface AppSectionHeaderProps {
  icon: typeof SvgIcon
  title: string
  subtitle?: string
  trailing?: ReactNode
  /**
   * Shrinks the badge from 44 to 32 and makes its background translucent. The title gets smaller
   * too but stays an `h2`.
   */
  compact?: boolean
}

/** The heading of a part of a page, such as a form. */
export function AppSectionHeader({
  icon,
  title,
  subtitle,
  trailing,
  compact = false,
}: AppSectionHeaderProps) {
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: '8px' }}>
      <IconBadge
        icon={icon}
        size={compact ? 32 : 44}
        iconSize={compact ? 16 : 24}
        radius={12}
        sx={({ roles }) => ({
          marginInlineEnd: compact ? 0 : '4px',
          ...(compact && { backgroundColor: withAlpha(roles.primaryContainer, 0.72) }),
        })}
      />
      <Box sx={{ flex: 1, minWidth: 0 }}>
        <Typography component="h2" variant={compact ? 'labelLarge' : 'titleMedium'} sx={{ fontWeight: 700 }}>
          {title}
        </Typography>
        {subtitle && (
          <Typography
            variant="bodySmall"
            sx={({ roles }) => ({ marginTop: '4px', color: roles.onSurfaceVariant })}
          >
            {subtitle}
          </Typography>
        )}
      </Box>
      {trailing}
    </Box>
  )
}
