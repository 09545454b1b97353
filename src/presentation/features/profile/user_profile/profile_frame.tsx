import { Box } from '@mui/material'
import { type ReactNode, useRef } from 'react'
import { useOwned } from '@/platform/bloc/hooks'
import type { ProfileMediaCubit } from '../media/profile_media_cubit'
import { ProfileMediaTabs } from '../media/profile_media_tabs'

interface ProfileFrameProps {
  createMedia: () => ProfileMediaCubit
  /** What stands above the pictures, videos and voices, and scrolls away with them. */
  children: ReactNode
}

/** What a profile stands on. */
export function ProfileFrame({ createMedia, children }: ProfileFrameProps) {
  const scroller = useRef<HTMLDivElement>(null)
  const media = useOwned(createMedia)
  return (
    <Box
      sx={({ roles }) => ({
        height: '100%',
        paddingTop: 'env(safe-area-inset-top)',
        backgroundColor: roles.surfaceContainerLow,
      })}
    >
      {/* The photos are as high as there is room in it. */}
      <Box ref={scroller} sx={{ height: '100%', overflowY: 'auto', containerType: 'size' }}>
        <div>{children}</div>
        <ProfileMediaTabs cubit={media} scroller={scroller} />
      </Box>
    </Box>
  )
}
