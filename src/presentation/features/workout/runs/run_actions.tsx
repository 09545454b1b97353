import CheckRounded from '@mui/icons-material/CheckRounded'
import FlagRounded from '@mui/icons-material/FlagRounded'
import { Box, Button, IconButton, type SvgIcon } from '@mui/material'
import { type MouseEvent, useEffect, useRef } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { isPressedByName } from '@/platform/taps/is_pressed_by_name'
import { doubleTap, reaction } from '@/platform/taps/pauses'
import { useAimedAt } from '@/platform/taps/use_aimed_at'

interface RunActionsProps {
  label: TextKey
  icon?: typeof SvgIcon
  /** Identifies the step, because the buttons of several steps can have the same label. */
  step: string
  onAction: () => void
  /** Adds a button that finishes the session early. */
  onFinish?: () => void
  isBusy: boolean
}

/** The button for the next action, large enough for wet fingers. */
export function RunActions({
  label,
  icon: Icon = CheckRounded,
  step,
  onAction,
  onFinish,
  isBusy,
}: RunActionsProps) {
  const translate = useTranslate()
  const isPressed = useRef(false)
  /** The last time that a step came by itself, for example at the end of a rest. */
  const cameAt = useRef(Number.NEGATIVE_INFINITY)
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs once for each step
  useEffect(() => {
    if (!isPressed.current) cameAt.current = performance.now()
    isPressed.current = false
  }, [step])
  const act = ({ nativeEvent }: MouseEvent) => {
    // If a rest ends just before a keyboard or screen reader presses "skip", the next set must not be confirmed.
    if (isPressedByName(nativeEvent) && performance.now() - cameAt.current < reaction) return
    isPressed.current = true
    onAction()
  }
  return (
    <Box sx={barStyle}>
      <Button
        variant="contained"
        fullWidth
        disabled={isBusy}
        startIcon={<Icon />}
        ref={useAimedAt(step, doubleTap)}
        onClick={act}
        sx={{ minHeight: 64, borderRadius: '20px', fontSize: '1.25rem', fontWeight: 700 }}
      >
        {translate.get(label)}
      </Button>
      {onFinish && (
        <IconButton
          aria-label={translate.get('workout.session.complete')}
          disabled={isBusy}
          onClick={onFinish}
          sx={{ width: 64, height: 64 }}
        >
          <FlagRounded />
        </IconButton>
      )}
    </Box>
  )
}

export const barStyle = {
  display: 'flex',
  alignItems: 'center',
  gap: '8px',
  width: '100%',
  maxWidth: 760,
  marginInline: 'auto',
  padding: '12px',
  paddingBottom: 'max(12px, env(safe-area-inset-bottom))',
} as const
