import { Box } from '@mui/material'
import { useLayoutEffect, useRef } from 'react'
import { useService } from '@/platform/service_locator/use_service'
import { MediaPlayer } from './media_player'

/**
 * Shows the picture of the current video, and fills its container. If several of these views are mounted, the newest
 * one shows it.
 */
export function ActiveVideoSurface({ fit }: { fit: 'contain' | 'cover' }) {
  const player = useService(MediaPlayer)
  const place = useRef<HTMLDivElement>(null)
  // A layout effect, so that the video moves elsewhere before this element leaves the page, which would pause the
  // video.
  useLayoutEffect(() => (place.current ? player.showIn(place.current) : undefined), [player])
  return (
    <Box
      ref={place}
      sx={{
        position: 'absolute',
        inset: 0,
        '& video': { display: 'block', width: '100%', height: '100%', objectFit: fit },
      }}
    />
  )
}
