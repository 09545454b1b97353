import { Box } from '@mui/material'
import { LeftToRight } from '@/core/theme/app_theme_provider'
import { AppShimmer, AppShimmerPlaceholder } from '@/presentation/shared/feedback/app_shimmer'

const bubbles = Array.from({ length: 8 }, (_, index) => ({
  index,
  side: index % 3 === 0 ? 'flex-end' : 'flex-start',
  width: 100 + ((25 * index) % 150),
}))

/** Placeholder bubbles while a chat is loading. They appear with a delay, and most chats are loaded before that. */
export function LoadingSkeleton() {
  return (
    <LeftToRight>
      <Box
        sx={{
          flex: 1,
          display: 'flex',
          flexDirection: 'column',
          justifyContent: 'flex-end',
          padding: '12px 8px',
          animation: 'appear 200ms 300ms both',
          '@keyframes appear': { from: { opacity: 0 } },
        }}
      >
        <AppShimmer>
          {bubbles.map(({ index, side, width }) => (
            <Box key={index} sx={{ display: 'flex', justifyContent: side, marginTop: '8px' }}>
              <AppShimmerPlaceholder width={width} height={40} radius={16} />
            </Box>
          ))}
        </AppShimmer>
      </Box>
    </LeftToRight>
  )
}
