import { Box, Stack } from '@mui/material'
import { ChatTheme } from '@/core/theme/chat_theme'
import { ServicesContext } from '@/platform/service_locator/use_service'
import { AudioPlayerWidget } from '@/presentation/shared/media/audio_player_widget'
import { sampleFiles } from '../sample_files'
import type { GallerySection } from '../section'

function Voices() {
  const voices = [
    { path: 'voice one', seconds: 8, look: ChatTheme.sentBubbleDecoration },
    { path: 'voice two', seconds: 8, look: ChatTheme.receivedBubbleDecoration },
    { path: 'damaged voice', seconds: 75, look: ChatTheme.receivedBubbleDecoration },
  ]
  return (
    <ServicesContext value={sampleFiles}>
      <Stack spacing={1} sx={{ padding: 2, ...ChatTheme.backgroundDecoration }}>
        {voices.map(({ look, ...voice }) => (
          <Box key={voice.path} sx={{ ...look, width: 264, padding: '8px 12px' }}>
            <AudioPlayerWidget {...voice} fileKey={null} />
          </Box>
        ))}
      </Stack>
    </ServicesContext>
  )
}

export const section: GallerySection = {
  title: 'Voices',
  examples: { voices: Voices },
}
