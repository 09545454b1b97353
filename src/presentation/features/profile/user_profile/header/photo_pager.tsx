import PersonOutlineRounded from '@mui/icons-material/PersonOutlineRounded'
import { Box, useTheme } from '@mui/material'
import { useLayoutEffect, useRef } from 'react'
import { black, white } from '@/core/theme/colors'
import type { ProfileImage } from '@/domain/profile/user_profile'
import { PhotoCard } from './photo_card'
import { TopIndicator } from './top_indicator'

interface PhotoPagerProps {
  userId: string
  photos: readonly ProfileImage[]
  /** The index of the visible photo. */
  index: number
  onSwiped: (index: number) => void
}

/** The photos of a profile, one beside the other. */
export function PhotoPager({ userId, photos, index, onSwiped }: PhotoPagerProps) {
  const isRightToLeft = useTheme().direction === 'rtl'
  const row = useRef<HTMLDivElement>(null)
  const fileId = photos[index]?.fileId
  // biome-ignore lint/correctness/useExhaustiveDependencies: also needed when another photo gets the same index
  useLayoutEffect(() => {
    if (!row.current || pageInSight(row.current) === index) return
    row.current.scrollLeft = index * row.current.clientWidth * (isRightToLeft ? -1 : 1)
  }, [index, fileId, isRightToLeft])
  if (photos.length === 0) return <NoPhoto />
  return (
    <>
      <Box
        ref={row}
        onScroll={({ currentTarget }) => {
          const page = pageInSight(currentTarget)
          if (page !== index && page < photos.length) onSwiped(page)
        }}
        sx={rowStyle}
      >
        {photos.map((image, place) => (
          <PhotoCard
            key={image.fileId}
            userId={userId}
            image={image}
            // The photos next to the visible one are loaded before the user swipes to them.
            isNear={Math.abs(place - index) <= 1}
          />
        ))}
      </Box>
      <TopIndicator count={photos.length} index={index} />
    </>
  )
}

function NoPhoto() {
  return (
    <Box sx={{ display: 'grid', placeItems: 'center', height: '100%', backgroundColor: black(1) }}>
      <PersonOutlineRounded sx={{ fontSize: 56, color: white(0.54) }} />
    </Box>
  )
}

/** Returns the index of the visible photo. In right-to-left layouts, `scrollLeft` is negative. */
function pageInSight({ scrollLeft, clientWidth }: HTMLElement): number {
  return clientWidth > 0 ? Math.round(Math.abs(scrollLeft) / clientWidth) : 0
}

const rowStyle = {
  display: 'flex',
  height: '100%',
  overflowX: 'auto',
  overflowY: 'hidden',
  scrollSnapType: 'x mandatory',
  scrollbarWidth: 'none',
  backgroundColor: black(1),
} as const
