import { Box, Stack } from '@mui/material'
import { AppShimmer, AppShimmerPlaceholder } from '@/presentation/shared/feedback/app_shimmer'

/** Cards that are about to come, as a part of a page. */
export function WorkoutSectionSkeleton({ cards }: { cards: number }) {
  return (
    <AppShimmer>
      <Cards count={cards} gap={4} />
    </AppShimmer>
  )
}

interface WorkoutPageSkeletonProps {
  cards: number
  /** As that of the content, in pixels: none in a list, which has its own. */
  margin?: number
}

/** The same for a whole page: below a heading. */
export function WorkoutPageSkeleton({ cards, margin = 16 }: WorkoutPageSkeletonProps) {
  return (
    <AppShimmer>
      <Stack spacing="16px" sx={{ maxWidth: 760, marginInline: 'auto', padding: `${margin}px` }}>
        <AppShimmerPlaceholder height={118} radius={24} />
        <AppShimmerPlaceholder width={180} height={22} radius={10} />
        <Cards count={cards} gap={8} />
      </Stack>
    </AppShimmer>
  )
}

function Cards({ count, gap }: { count: number; gap: number }) {
  return (
    <Stack spacing={`${gap}px`}>
      {Array.from({ length: count }, (_, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the cards never change
        <Card key={place} isRound={place % 2 === 0} />
      ))}
    </Stack>
  )
}

/** With a circle at its start or a square at its end. */
function Card({ isRound }: { isRound: boolean }) {
  return (
    <Box
      sx={({ roles }) => ({
        display: 'flex',
        alignItems: 'center',
        gap: '12px',
        padding: '16px',
        borderRadius: '20px',
        backgroundColor: roles.surfaceContainerLow,
      })}
    >
      {isRound && <AppShimmerPlaceholder width={44} height={44} circle />}
      <Stack spacing="8px" sx={{ flex: 1 }}>
        <AppShimmerPlaceholder width={150} height={16} radius={10} />
        <AppShimmerPlaceholder height={12} radius={10} />
      </Stack>
      {!isRound && <AppShimmerPlaceholder width={36} height={36} radius={18} />}
    </Box>
  )
}
