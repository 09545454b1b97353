/*
 * Offers a pause button for what was playing when the page appeared or was last uncovered, and
 * hides it for anything started on the page since. It compares the path playing now with a
 * remembered one.
 */
import PauseCircleRounded from '@mui/icons-material/PauseCircleRounded'
import { IconButton } from '@mui/material'
import { useEffect, useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { useIsCovered } from '@/platform/navigation/in_sight'
import { useService } from '@/platform/service_locator/use_service'
import { useCubitState } from '@/platform/state_holders/hooks'
import { MediaPlayer } from './media_player'

/** On the bar of a page: pauses a voice that was playing already when its listener came there. */
export function PlayingVoiceButton() {
  const translate = useTranslate()
  const player = useService(MediaPlayer)
  const playing = useCubitState(player, ({ path, isPlaying }) => (isPlaying ? path : null))
  const isCovered = useIsCovered()
  const [brought, setBrought] = useState(playing)
  useEffect(() => {
    // Reads the state without subscribing to it, so a voice started later on this page does not
    // become the remembered one. A paused file is remembered too, and the button appears once it
    // plays on.
    if (!isCovered) setBrought(player.state.path)
  }, [isCovered, player])
  if (playing === null || playing !== brought) return null
  return (
    <IconButton color="inherit" aria-label={translate.get('label.pause_voice')} onClick={player.pause}>
      <PauseCircleRounded />
    </IconButton>
  )
}
