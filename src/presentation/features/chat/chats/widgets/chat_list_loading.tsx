import { Stack } from '@mui/material'
import { AppShimmer } from '@/presentation/shared/feedback/app_shimmer'
import { SkeletonListTile } from '@/presentation/shared/feedback/skeleton_list_tile'

const rows = Array.from({ length: 10 }, (_, index) => index)

export function ChatListLoading() {
  return (
    <AppShimmer>
      <Stack spacing="20px" sx={{ height: '100%', overflow: 'hidden', padding: '8px 16px' }}>
        {rows.map((row) => (
          <SkeletonListTile key={row} avatarSize={50} lastLineWidth={0.7} />
        ))}
      </Stack>
    </AppShimmer>
  )
}
