import { Stack } from '@mui/material'
import { AppShimmer, AppShimmerPlaceholder } from '@/presentation/shared/feedback/app_shimmer'

export function SportsProfileSkeleton() {
  return (
    <AppShimmer>
      <Stack spacing="12px">
        <AppShimmerPlaceholder height={268} radius={20} />
        <AppShimmerPlaceholder height={168} radius={20} />
        <AppShimmerPlaceholder height={320} radius={20} />
      </Stack>
    </AppShimmer>
  )
}
