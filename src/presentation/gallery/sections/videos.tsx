/*
 * Opens the full-screen player and the page that previews a video before it is sent, each with
 * working and damaged input. The player gets sample paths, while the preview gets a real `File`
 * made on the spot.
 */
import { Button, Stack } from '@mui/material'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { FullScreenVideoPlayer } from '@/presentation/shared/media/full_screen_video_player'

import { VideoPreviewPage } from '@/presentation/shared/media/video_preview_page'
import type { GallerySection } from '../section'

function Player() {
  const navigator = useNavigator()
  const open = (path: string) =>
    navigator.push(() => <FullScreenVideoPlayer isScoped video={{ path, fileKey: null }} title="۱۸:۰۵" />)
  return (
    <Stack direction="row" spacing={1}>
      {['video', 'tall video', 'damaged video'].map((path) => (
        <Button key={path} variant="outlined" onClick={() => open(path)}>
          {path}
        </Button>
      ))}
    </Stack>
  )
}

function Preview() {
  const navigator = useNavigator()
  const open = async (isBroken: boolean) => {
    // Imported on demand, so the drawing code is loaded only after a press.
    const { drawVideo } = await import('@/platform/media/test/draw_video')
    // The broken case is plain text in a file, which cannot be played.
    const video = isBroken ? new File(['no video'], 'notes.mp4') : await drawVideo(6)
    // Wrapping gives both cases the same name. The type is passed on explicitly, as a new `File`
    // does not take it from its parts.
    await VideoPreviewPage.show(navigator, new File([video], 'beach.mp4', { type: video.type }))
  }
  return (
    <Stack direction="row" spacing={1}>
      <Button variant="outlined" onClick={() => open(false)}>
        Choose
      </Button>
      <Button variant="outlined" onClick={() => open(true)}>
        Choose from nothing
      </Button>
    </Stack>
  )
}

export const section: GallerySection = {
  title: 'Videos',
  examples: { 'on a page of its own': Player, 'the part to send': Preview },
}
