import MicRounded from '@mui/icons-material/MicRounded'
import { useEffect } from 'react'
import { VoiceRecorder } from '@/application/media/voice_recorder'
import { useTranslate } from '@/core/texts/translate'
import { whenQuiet } from '@/platform/navigation/when_quiet'
import { useService } from '@/platform/service_locator/use_service'
import { isPressedByName } from '@/platform/taps/is_pressed_by_name'
import { keepTouches } from '@/platform/taps/keep_touches'
import { guideStep } from '@/presentation/shared/guide/guide_marks'
import { RoundAction } from '../composer/round_action'
import type { RecordingGesture } from './recording_gesture'

/** The microphone beside the text field. A keyboard or screen reader cannot hold it, and starts a locked recording. */
export function VoiceButton({ gesture }: { gesture: RecordingGesture }) {
  const translate = useTranslate()
  const recorder = useService(VoiceRecorder)
  // Loads the encoder in advance. If that fails, the recording itself loads it.
  useEffect(() => whenQuiet(() => void recorder.prepare().catch(() => {})), [recorder])
  // If a text returns to the field, this button is removed and gets no more events of the finger, so the recording is
  // locked.
  useEffect(() => gesture.interrupt, [gesture])
  return (
    <RoundAction
      ref={keepTouches}
      {...guideStep('conversation.voice')}
      icon={MicRounded}
      label={translate.get('chat.record_voice')}
      style={{ touchAction: 'none', userSelect: 'none' }}
      onContextMenu={(event) => event.preventDefault()}
      onPointerDown={({ currentTarget, pointerId, pointerType, button, pressure }) => {
        // Screen readers send the events of a mouse without pressure. Their press is handled in `onClick`.
        if (button !== 0 || (pointerType === 'mouse' && pressure === 0)) return
        // Captures the pointer, because the overlay is about to cover the button while the finger moves on.
        currentTarget.setPointerCapture(pointerId)
        gesture.press(pointerId)
      }}
      onPointerMove={({ currentTarget, pointerId, clientX, clientY }) => {
        const { left, top, width, height } = currentTarget.getBoundingClientRect()
        gesture.move(pointerId, { x: clientX - left - width / 2, y: clientY - top - height / 2 })
      }}
      onPointerUp={({ pointerId }) => gesture.release(pointerId)}
      onPointerCancel={gesture.interrupt}
      onClick={({ nativeEvent }) => isPressedByName(nativeEvent) && gesture.start('locked')}
    />
  )
}
