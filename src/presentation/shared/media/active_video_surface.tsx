import { Box } from '@mui/material'
import { useLayoutEffect, useRef } from 'react'
import { useService } from '@/platform/service_locator/use_service'
import { MediaPlayer } from './media_player'

/** The picture of the video that plays, in all the room that it is given. Where there are several, the newest has it. */
export function ActiveVideoSurface({ fit }: { fit: 'contain' | 'cover' }) {
  const player = useService(MediaPlayer)
  const place = useRef<HTMLDivElement>(null)
  // Before the place goes: the picture moves out of it without a pause.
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
