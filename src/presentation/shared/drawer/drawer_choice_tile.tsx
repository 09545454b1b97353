import CheckCircleRounded from '@mui/icons-material/CheckCircleRounded'
import { Box, ButtonBase } from '@mui/material'
import type { ReactNode } from 'react'
import { withAlpha } from '@/core/theme/colors'
import { WrittenText } from '@/presentation/shared/layout/written_text'

interface DrawerChoiceTileProps {
  leading: ReactNode
  title: ReactNode
  subtitle: ReactNode
  selected: boolean
  /** Without an action the tile only informs. */
  onTap?: () => void
}

/** One of several options of which one is active, such as an account or a workspace. */
export function DrawerChoiceTile({ leading, title, subtitle, selected, onTap }: DrawerChoiceTileProps) {
  return (
    <ButtonBase
      component={onTap ? 'button' : 'div'}
      disabled={!onTap}
      aria-current={selected}
      onClick={onTap}
      sx={({ roles }) => ({
        width: '100%',
        minHeight: 64,
        gap: '16px',
        padding: '8px 16px',
        borderRadius: '12px',
        backgroundColor: selected ? withAlpha(roles.primaryContainer, 0.35) : roles.surfaceContainer,
        transition: 'background-color 120ms',
      })}
    >
      <Box sx={{ width: 36, height: 36, display: 'grid', placeItems: 'center', flexShrink: 0 }}>
        {leading}
      </Box>
      <Box sx={{ flex: 1, minWidth: 0, textAlign: 'left' }}>
        <WrittenText component="div" variant="bodyMedium" noWrap>
          {title}
        </WrittenText>
        <WrittenText
          component="div"
          variant="bodySmall"
          noWrap
          sx={({ roles }) => ({ marginTop: '4px', color: roles.onSurfaceVariant })}
        >
          {subtitle}
        </WrittenText>
      </Box>
      <Box sx={{ width: 16, height: 16, flexShrink: 0 }}>
        {selected && <CheckCircleRounded color="primary" sx={{ display: 'block', fontSize: 16 }} />}
      </Box>
    </ButtonBase>
  )
}
