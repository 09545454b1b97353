import { Box, CircularProgress } from '@mui/material'
import type { ReactNode } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { black } from '@/core/theme/colors'

interface ProfilePhotoUploadPreviewProps {
  size: number
  isUploading: boolean
  children: ReactNode
}

/** A round picture. During the upload, it is darker and has a progress ring. */
export function ProfilePhotoUploadPreview({ size, isUploading, children }: ProfilePhotoUploadPreviewProps) {
  const translate = useTranslate()
  return (
    <Box
      aria-busy={isUploading}
      sx={{
        position: 'relative',
        display: 'grid',
        placeItems: 'center',
        flexShrink: 0,
        width: size,
        height: size,
        borderRadius: '50%',
        overflow: 'hidden',
      }}
    >
      {children}
      {isUploading && (
        <Box sx={{ position: 'absolute', inset: 0, backgroundColor: black(0.3), pointerEvents: 'none' }}>
          <CircularProgress
            aria-label={translate.get('label.media_stage_uploading')}
            size={size - 4}
            thickness={88 / size}
            enableTrackSlot={false}
            sx={{ position: 'absolute', inset: 2, color: 'white' }}
          />
        </Box>
      )}
    </Box>
  )
}
