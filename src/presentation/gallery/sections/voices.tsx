/*
 * Shows voice messages in chat bubbles: first ones that can be played, then ones still being
 * transferred. Both lists are plain data mapped to rows of the same width, with the bubble look
 * telling sent from received.
 */
import { Box, Stack } from '@mui/material'
import { ChatTheme } from '@/core/theme/chat_theme'
import { AudioPlayerWidget } from '@/presentation/shared/media/audio_player_widget'
import type { FileOnItsWay } from '@/presentation/shared/media/media_transfer_overlay'
import { VoiceTransferRow } from '@/presentation/shared/media/voice_transfer_row'

import type { GallerySection } from '../section'

function Voices() {
  // `look` is split off for the bubble, and the remaining `path` and `seconds` go to the player as
  // props. The path is also the key, so it must be unique.
  const voices = [
    { path: 'voice one', seconds: 8, look: ChatTheme.sentBubbleDecoration },
    { path: 'voice two', seconds: 8, look: ChatTheme.receivedBubbleDecoration },
    { path: 'damaged voice', seconds: 75, look: ChatTheme.receivedBubbleDecoration },
  ]
  return (
    <Stack spacing={1} sx={{ padding: 2, ...ChatTheme.backgroundDecoration }}>
      {voices.map(({ look, ...voice }) => (
        <Box key={voice.path} sx={{ ...look, width: 264, padding: '8px 12px' }}>
          <AudioPlayerWidget {...voice} fileKey={null} />
        </Box>
      ))}
    </Stack>
  )
}

function OnTheirWay() {
  // The base for the other entries, which override only what differs. The third and fourth
  // therefore keep the "preparing" stage, and only the second has a fraction.
  const file: FileOnItsWay = { status: 'waiting', phase: { stage: 'preparing' }, isHere: false, size: 96_000 }
  const files: FileOnItsWay[] = [
    file,
    { ...file, status: 'moving', phase: { stage: 'downloading', fraction: 0.4 } },
    { ...file, status: 'moving', isHere: true },
    { ...file, status: 'stopped', isHere: true },
  ]
  // Status and stage together make the key, since "moving" occurs twice, once with "downloading"
  // and once with "preparing".
  return (
    <Stack spacing={1} sx={{ padding: 2, ...ChatTheme.backgroundDecoration }}>
      {files.map((each) => (
        <Box
          key={`${each.status} ${each.phase.stage}`}
          sx={{
            ...(each.isHere ? ChatTheme.sentBubbleDecoration : ChatTheme.receivedBubbleDecoration),
            width: 264,
            padding: '8px 12px',
          }}
        >
          <VoiceTransferRow path="voice one" file={each} onStart={() => {}} onCancel={() => {}} />
        </Box>
      ))}
    </Stack>
  )
}

export const section: GallerySection = {
  title: 'Voices',
  examples: { voices: Voices, 'on their way': OnTheirWay },
}
