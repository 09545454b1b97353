import { Box } from '@mui/material'
import { black, white } from '@/core/theme/colors'

/** One bar for each photo, with the visible one highlighted. Not shown for a single photo. */
export function TopIndicator({ count, index }: { count: number; index: number }) {
  if (count <= 1) return null
  return (
    <Box
      aria-hidden
      sx={{
        position: 'absolute',
        top: 4,
        left: 16,
        right: 16,
        display: 'flex',
        gap: '6px',
        pointerEvents: 'none',
      }}
    >
      {Array.from({ length: count }, (_, place) => (
        <Box
          // biome-ignore lint/suspicious/noArrayIndexKey: the bars differ only by their index
          key={place}
          sx={{
            flex: 1,
            height: 3,
            borderRadius: '2px',
            boxShadow: `0 0 3px ${black(0.4)}`,
            transition: 'background-color 220ms ease-out',
          }}
          style={{ backgroundColor: white(place === index ? 1 : 0.35) }}
        />
      ))}
    </Box>
  )
}
