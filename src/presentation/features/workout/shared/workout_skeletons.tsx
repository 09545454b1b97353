import { Box, Stack } from '@mui/material'
import { AppShimmer, AppShimmerPlaceholder } from '@/presentation/shared/feedback/app_shimmer'

/** Placeholders for cards that are loading in a part of a page. */
export function WorkoutSectionSkeleton({ cards }: { cards: number }) {
  return (
    <AppShimmer>
      <Cards count={cards} gap={4} />
    </AppShimmer>
  )
}

interface WorkoutPageSkeletonProps {
  cards: number
  /** In pixels, the same as the margin of the content. 0 within a list, which has a margin of its own. */
  margin?: number
}

/** Placeholders for a whole page that is loading: a head, a title and cards. */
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

/** Has a circle at its start if `isRound`, otherwise a smaller one at its end. */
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
