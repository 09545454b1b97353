import { Box, type SvgIcon, Typography } from '@mui/material'
import type { ReactNode } from 'react'
import { withAlpha } from '@/core/theme/colors'

interface AppSectionHeaderProps {
  icon: typeof SvgIcon
  title: string
  subtitle?: string
  trailing?: ReactNode
  compact?: boolean
}

/** The heading of a part of a form. */
export function AppSectionHeader({
  icon: Icon,
  title,
  subtitle,
  trailing,
  compact = false,
}: AppSectionHeaderProps) {
  const boxSize = compact ? 32 : 44
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: '8px' }}>
      <Box
        sx={({ roles }) => ({
          flex: 'none',
          display: 'grid',
          placeItems: 'center',
          width: boxSize,
          height: boxSize,
          marginInlineEnd: compact ? 0 : '4px',
          borderRadius: '12px',
          color: roles.onPrimaryContainer,
          backgroundColor: compact ? withAlpha(roles.primaryContainer, 0.72) : roles.primaryContainer,
        })}
      >
        <Icon sx={{ fontSize: compact ? 16 : 24 }} />
      </Box>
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
