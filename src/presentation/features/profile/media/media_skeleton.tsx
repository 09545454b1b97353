import { Box, Stack } from '@mui/material'
import type { MediaMessageType } from '@/domain/media/media_message'
import { AppShimmer, AppShimmerPlaceholder } from '@/presentation/shared/feedback/app_shimmer'

const places = (count: number) => Array.from({ length: count }, (_, place) => place)

export function MediaSkeleton({ type }: { type: MediaMessageType }) {
  return (
    <AppShimmer>
      {type === 'voice' ? (
        <Stack spacing="8px" sx={{ padding: '8px 16px' }}>
          {places(7).map((place) => (
            <AppShimmerPlaceholder key={place} height={62} radius={18} />
          ))}
        </Stack>
      ) : (
        <Box sx={{ display: 'grid', gridTemplateColumns: 'repeat(3, 1fr)', gap: '4px', padding: '4px' }}>
          {places(15).map((place) => (
            <AppShimmerPlaceholder key={place} radius={8} sx={{ aspectRatio: 1 }} />
          ))}
        </Box>
      )}
    </AppShimmer>
  )
}
