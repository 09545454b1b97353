import { Box } from '@mui/material'
import { type PointerEvent, useEffect, useRef } from 'react'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useMode } from '@/platform/navigation/use_mode'
import { useCubitState } from '@/platform/state_holders/hooks'
import { keepTouches } from '@/platform/taps/keep_touches'
import { ConfirmationDialog } from '@/presentation/shared/dialogs/confirmation_dialog'
import { guideSilence } from '@/presentation/shared/guide/guide_marks'
import { MicWaveButton } from './mic_wave_button'
import type { RecordingGesture } from './recording_gesture'
import { CancelIndicator, LockIndicator } from './recording_indicators'
import { RecordingTimer } from './recording_timer'
import { outcomeOfRelease } from './release'

/** In pixels. A finger can move this far by accident. */
const slack = 8

/** Covers the composer while a voice message is recorded, and shows where the finger can go. */
export function RecordingOverlay({ gesture }: { gesture: RecordingGesture }) {
  const recording = useCubitState(gesture)
  const { stage, startedAt, heardTime } = recording
  const navigator = useNavigator()
  const view = useRef<HTMLDivElement>(null)
  const slideStart = useRef<{ finger: number; x: number } | null>(null)
  const isLocked = stage === 'locked'
  const askToDiscard = async () => {
    const isDiscarded = await ConfirmationDialog.show(navigator, {
      title: 'chat.discard_recording',
      message: 'chat.discard_recording_confirm',
      confirm: 'label.discard_changes',
      cancel: 'chat.keep_recording',
      isDestructive: true,
    })
    if (isDiscarded) gesture.stop()
  }
  useEffect(() => keepTouches(view.current), [])
  useMode(isLocked, gesture.cancel, askToDiscard)
  useEffect(() => {
    const follow = gesture.offset.subscribe((offset) => {
      const { current } = view
      current?.style.setProperty('--away', String(Math.max(0, -offset.x)))
      current?.style.setProperty('--up', String(Math.max(0, -offset.y)))
      if (current) current.dataset.leaning = outcomeOfRelease(offset)
    })
    return () => follow.unsubscribe()
  }, [gesture])

  const slide = ({ currentTarget, pointerId, clientX }: PointerEvent) => {
    if (slideStart.current?.finger !== pointerId) return
    const distance = clientX - slideStart.current.x
    if (Math.abs(distance) > slack) currentTarget.setPointerCapture(pointerId)
    gesture.slide(distance)
  }
  const endSlide = ({ pointerId }: PointerEvent) => {
    if (slideStart.current?.finger !== pointerId) return
    gesture.endSlide()
    slideStart.current = null
  }
  return (
    <Box
      ref={view}
      {...guideSilence(stage !== 'idle')}
      data-stage={stage}
      data-hearing={startedAt !== null && heardTime === null}
      inert={!isLocked}
      onPointerDown={({ pointerId, clientX }) => {
        slideStart.current = { finger: pointerId, x: clientX }
      }}
      onPointerMove={slide}
      onPointerUp={endSlide}
      onPointerCancel={endSlide}
      sx={overlayStyle}
    >
      {stage !== 'idle' && (
        <>
          <RecordingTimer recording={recording} />
          <CancelIndicator onCancel={gesture.cancel} />
          <LockIndicator isLocked={isLocked} />
          <MicWaveButton isLocked={isLocked} onSend={gesture.send} />
        </>
      )}
    </Box>
  )
}

const overlayStyle = {
  position: 'absolute',
  inset: 0,
  zIndex: 2,
  backgroundColor: 'var(--surface)',
  touchAction: 'none',
  userSelect: 'none',
  // Becomes visible without a delay, because hidden elements cannot take the focus. Only the opacity is animated.
  transition: 'opacity 100ms linear',
  '&[data-stage="idle"]': {
    opacity: 0,
    visibility: 'hidden',
    transition: 'opacity 100ms linear, visibility 0s 100ms',
  },
  // No animations before the microphone records, or after it was lost.
  '&[data-hearing="false"] *': { animation: 'none' },
  // After sliding, the elements spring back when the finger is lifted.
  '&[data-stage="locked"]:not(:active) > *': { transition: 'right 350ms cubic-bezier(0.3, 1.8, 0.5, 1)' },
} as const
