import { Box, Stack } from '@mui/material'
import { AppShimmer, AppShimmerPlaceholder } from '@/presentation/shared/feedback/app_shimmer'
import { SkeletonListTile } from '@/presentation/shared/feedback/skeleton_list_tile'
import { headerHeight } from './header/header_gallery'

const places = (count: number) => Array.from({ length: count }, (_, place) => place)

export function ProfileSkeleton() {
  return (
    <AppShimmer>
      <AppShimmerPlaceholder height={headerHeight} />
      <Stack spacing="24px" sx={{ maxWidth: 632, marginInline: 'auto', padding: '16px' }}>
        {places(4).map((place) => (
          <SkeletonListTile key={place} avatarSize={40} lastLineWidth={0.6} />
        ))}
      </Stack>
      <Box sx={{ display: 'grid', gridTemplateColumns: 'repeat(3, 1fr)', gap: '4px', padding: '4px' }}>
        {places(12).map((place) => (
          <AppShimmerPlaceholder key={place} sx={{ aspectRatio: 1 }} />
        ))}
      </Box>
    </AppShimmer>
  )
}
