import DeleteRounded from '@mui/icons-material/DeleteRounded'
import LockRounded from '@mui/icons-material/LockRounded'
import SendRounded from '@mui/icons-material/SendRounded'
import { Box, ButtonBase } from '@mui/material'
import { keyframes } from '@mui/material/styles'
import { useEffect, useRef } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { isPressedByName } from '@/platform/taps/is_pressed_by_name'

/** Each ring sets out a little later than the one inside of it, and goes further. */
const rings = [
  { start: 40, scale: 1.8, opacity: 0.3 },
  { start: 20, scale: 1.6, opacity: 0.4 },
  { start: 0, scale: 1.4, opacity: 0.5 },
].map(
  ({ start, scale, opacity }) => keyframes`
    0%, ${start}% { opacity: ${opacity}; scale: 1; animation-timing-function: ease-out }
    100% { opacity: 0; scale: ${scale} }`,
)

/** The button under the finger. Its icon shows what lifting the finger does. A tap on it sends a locked recording. */
export function MicWaveButton({ isLocked, onSend }: { isLocked: boolean; onSend: () => void }) {
  const translate = useTranslate()
  const button = useRef<HTMLButtonElement>(null)
  /**
   * Whether a touch began here. If the microphone below is removed while a finger holds it, lifting that finger clicks
   * this button, but must not send.
   */
  const isTouched = useRef(false)
  useEffect(() => {
    // If the recording was started with the keyboard, this button takes the focus from the microphone, which is covered
    // now, and returns it afterwards.
    const { activeElement: microphone } = document
    if (!isLocked || !(microphone instanceof HTMLButtonElement)) return
    button.current?.focus()
    return () => microphone.focus()
  }, [isLocked])
  return (
    <Box sx={{ position: 'absolute', right: 8, top: 'calc(50% - 27px)', width: 54, height: 54 }}>
      {rings.map((spread) => (
        <Box
          key={spread.name}
          sx={({ roles }) => ({
            position: 'absolute',
            inset: 0,
            border: `2.5px solid ${roles.primary}`,
            borderRadius: '50%',
            pointerEvents: 'none',
            opacity: 0,
            animation: `${spread} 2s infinite`,
          })}
        />
      ))}
      <ButtonBase
        ref={button}
        aria-label={translate.get('label.send')}
        onMouseDown={(event) => event.preventDefault()}
        onPointerDown={() => {
          isTouched.current = true
        }}
        onClick={({ nativeEvent }) => (isPressedByName(nativeEvent) || isTouched.current) && onSend()}
        sx={({ roles }) => ({
          position: 'absolute',
          inset: 0,
          borderRadius: '50%',
          color: roles.onPrimary,
          backgroundColor: `color-mix(in srgb, ${roles.error} calc(min(var(--away), 100) * 1%), ${roles.primary})`,
          transition: 'background-color 100ms',
          '[data-stage="locked"] &': { backgroundColor: roles.primary },
          '& .cancel, & .lock': { display: 'none' },
          '[data-leaning="cancel"] &': {
            backgroundColor: roles.error,
            '& .cancel': { display: 'block' },
            '& .send': { display: 'none' },
          },
          '[data-leaning="lock"] &': { '& .lock': { display: 'block' }, '& .send': { display: 'none' } },
        })}
      >
        <DeleteRounded className="cancel" />
        <LockRounded className="lock" />
        <SendRounded className="send" />
      </ButtonBase>
    </Box>
  )
}
