import { Box } from '@mui/material'
import { black } from '@/core/theme/colors'
import type { ProfileImage } from '@/domain/profile/user_profile'
import { BlurHashView } from '@/presentation/shared/pictures/blur_hash_view'
import { ZoomableView } from '@/presentation/shared/pictures/zoomable_view'
import { ProgressiveProfileImage } from '@/presentation/shared/profile/photos/progressive_profile_image'

interface PhotoCardProps {
  userId: string
  image: ProfileImage
  /** Whether the photo is visible or next to the visible one. */
  isNear: boolean
}

/** One photo, which can be zoomed. If the card is wider than the photo, blurred colours of the photo fill the rest. */
export function PhotoCard({ userId, image, isNear }: PhotoCardProps) {
  return (
    <Box sx={cardStyle}>
      <BlurHashView blurHash={image.blurHash} />
      <Box sx={{ position: 'absolute', inset: 0, backgroundColor: black(0.26) }} />
      <Box sx={{ position: 'relative', height: '100%', aspectRatio: 1, backgroundColor: black(1) }}>
        {isNear && (
          <ZoomableView maxScale={4} doubleTapScale={2.5}>
            <ProgressiveProfileImage userId={userId} image={image} />
          </ZoomableView>
        )}
      </Box>
    </Box>
  )
}

const cardStyle = {
  position: 'relative',
  display: 'grid',
  placeItems: 'center',
  flex: '0 0 100%',
  height: '100%',
  overflow: 'hidden',
  scrollSnapAlign: 'start',
  scrollSnapStop: 'always',
  contain: 'strict',
} as const
