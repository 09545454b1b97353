import CloseRounded from '@mui/icons-material/CloseRounded'
import { Box, IconButton, Typography } from '@mui/material'
import type { ReactNode } from 'react'
import { useTranslate } from '@/core/texts/translate'

interface BannerProps {
  isUrgent?: boolean
  text: string
  onClose?: () => void
  children?: ReactNode
}

/** A message above the content of a page. `children`: buttons for what the user can do about it. */
export function Banner({ isUrgent = false, text, onClose, children }: BannerProps) {
  const translate = useTranslate()
  return (
    <Box
      role={isUrgent ? 'alert' : 'status'}
      sx={({ roles }) => ({
        display: 'flex',
        flexWrap: 'wrap',
        alignItems: 'center',
        justifyContent: 'end',
        gap: '4px 8px',
        marginBlock: '4px',
        marginInline: 'max(16px, calc(50% - 434px))',
        padding: '8px 12px',
        borderRadius: '16px',
        color: isUrgent ? roles.onErrorContainer : roles.onSecondaryContainer,
        backgroundColor: isUrgent ? roles.errorContainer : roles.secondaryContainer,
      })}
    >
      <Typography variant="bodyMedium" sx={{ flex: '1 1 180px', color: 'inherit' }}>
        {text}
      </Typography>
      {children}
      {onClose && (
        <IconButton size="small" aria-label={translate.get('label.close')} onClick={onClose}>
          <CloseRounded sx={{ fontSize: 20 }} />
        </IconButton>
      )}
    </Box>
  )
}
