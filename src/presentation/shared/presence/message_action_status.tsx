/*
 * Looks up the text for an action and shows it on one line, followed by animated dots. The dots
 * sit outside the part that is cut off, so they stay when a narrow place shortens the text.
 */
import { Box } from '@mui/material'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { AnimatedEllipsis } from '@/presentation/shared/feedback/animated_ellipsis'
import type { PeerAction } from './peer_action'

/**
 * The `Record` type makes compiling fail if an action has no text.
 */
const texts: Record<PeerAction, TextKey> = {
  typing: 'label.chat_action_typing',
  image: 'label.chat_action_image',
  audio: 'label.chat_action_audio',
  file: 'label.chat_action_file',
  video: 'label.chat_action_video',
  other: 'label.chat_action_active',
}

/** Shows what a peer is doing, such as "Typing", with moving dots. Takes the colour of its surroundings. */
export function MessageActionStatus({ action }: { action: PeerAction }) {
  // Dots at the end of the translation are removed below, because the animation adds its own:
  // "Typing..." becomes "Typing".
  const text = useTranslate().get(texts[action])
  return (
    <Box
      component="span"
      sx={({ typography }) => ({
        ...typography.bodySmall,
        display: 'flex',
        alignItems: 'center',
        gap: '4px',
        minWidth: 0,
        color: 'inherit',
        fontWeight: 600,
      })}
    >
      <Box component="span" sx={{ overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' }}>
        {text.replace(/[.…۔]+\s*$/, '')}
      </Box>
      <AnimatedEllipsis color="inherit" />
    </Box>
  )
}
