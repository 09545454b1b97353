import { Fade, LinearProgress } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { useCubitState } from '@/platform/state_holders/hooks'
import type { ListedChat } from './listed_chat'

/** While all is brought that lies between the list and the message to which it goes. */
export function WayProgress({ chat }: { chat: ListedChat }) {
  const translate = useTranslate()
  const isOnWay = useCubitState(chat, (state) => state.isOnWay)
  return (
    // A short way needs no word.
    <Fade in={isOnWay} unmountOnExit style={{ transitionDelay: isOnWay ? '300ms' : '0ms' }}>
      <LinearProgress
        aria-label={translate.get('label.loading')}
        sx={{ position: 'absolute', insetInline: 0, top: 0, zIndex: 2, height: 3 }}
      />
    </Fade>
  )
}
