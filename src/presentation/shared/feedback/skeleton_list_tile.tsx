import { Stack } from '@mui/material'
import { AppShimmerPlaceholder } from './app_shimmer'

interface SkeletonListTileProps {
  avatarSize: number
  hasSecondLine?: boolean
  /** The width of the last line, from 0 to 1. */
  lastLineWidth: number
}

/** The placeholder for a row with a picture and some lines of text. */
export function SkeletonListTile({
  avatarSize,
  hasSecondLine = false,
  lastLineWidth,
}: SkeletonListTileProps) {
  return (
    <Stack direction="row" spacing="12px" sx={{ alignItems: 'center' }}>
      <AppShimmerPlaceholder circle width={avatarSize} height={avatarSize} />
      <Stack spacing="8px" sx={{ flex: 1, minWidth: 0 }}>
        <AppShimmerPlaceholder width={120} height={12} radius={10} />
        {hasSecondLine && <AppShimmerPlaceholder width={168} height={12} radius={10} />}
        <AppShimmerPlaceholder width={`${lastLineWidth * 100}%`} height={12} radius={10} />
      </Stack>
    </Stack>
  )
}
