import { Button, Stack } from '@mui/material'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { FullScreenVideoPlayer } from '@/presentation/shared/media/full_screen_video_player'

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

export const section: GallerySection = {
  title: 'Videos',
  examples: { 'on a page of its own': Player },
}
