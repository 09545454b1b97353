/*
 * Shows the moving and waiting indicators: connection states, a count-down, small animated icons
 * and progress bars. The connection gate is replaced by a plain object that holds one state for
 * good, so states that normally pass quickly can be looked at side by side. The count-down is the
 * one example that runs to an end of its own.
 */
import SyncRounded from '@mui/icons-material/SyncRounded'
import { CircularProgress, LinearProgress, Stack, useTheme } from '@mui/material'
import { useState } from 'react'
import { NEVER } from 'rxjs'
import { useTranslate } from '@/core/texts/translate'
import { deviceTime } from '@/platform/calendar/device_time'
import { AnimatedEllipsis } from '@/presentation/shared/feedback/animated_ellipsis'
import { AnimatedTimerIcon } from '@/presentation/shared/feedback/animated_timer_icon'
import { CountDownTimer } from '@/presentation/shared/feedback/count_down_timer'
import { GateStateIndicator } from '@/presentation/shared/feedback/gate_state_indicator'
import { SpinningIcon } from '@/presentation/shared/feedback/spinning_icon'
import { ToastHelper } from '@/presentation/shared/feedback/toast_helper'
import { MessageActionStatus } from '@/presentation/shared/presence/message_action_status'
import type { GallerySection } from '../section'

/**
 * The names double as React keys and as the values the sample gates return.
 */
const states = ['connecting', 'syncing', 'open', 'closed', 'error', 'retryExhausted'] as const

/**
 * NEVER neither emits nor completes, and getState returns the same state each time, so an
 * indicator stays as it started. Retrying shows two seconds of waiting and leaves the gate
 * unchanged.
 */
function Gate() {
  return (
    <Stack spacing={2} sx={{ alignItems: 'start' }}>
      {states.map((state) => (
        <GateStateIndicator
          key={state}
          userId="sara"
          gate={{ getState: () => state, stateStream: NEVER }}
          onRetry={() => new Promise((resolve) => setTimeout(resolve, 2000))}
        />
      ))}
    </Stack>
  )
}

function CountDown() {
  // The function form runs once, on mount, which fixes the end time. Computed directly in the
  // render, it would move 65 seconds ahead again on each one. Mounted at 12:00:00, it ends at
  // 12:01:05, so the display also crosses a full minute.
  const [end] = useState(() => new Date(deviceTime().getTime() + 65_000))
  return <CountDownTimer endsAt={end} onFinished={() => ToastHelper.show('00:00')} />
}

function Small() {
  const { roles } = useTheme()
  const translate = useTranslate()
  return (
    <Stack direction="row" spacing={3} sx={{ alignItems: 'center' }}>
      <AnimatedTimerIcon label={translate.get('chat.status.sending')} />
      <AnimatedEllipsis color={roles.primary} />
      <SpinningIcon icon={SyncRounded} color={roles.primary} />
      <MessageActionStatus action="typing" />
    </Stack>
  )
}

/**
 * Each shape appears without a known amount and then at 40, on Material UI's scale of 0 to 100.
 */
function Progress() {
  return (
    <Stack spacing={2}>
      <CircularProgress />
      <CircularProgress variant="determinate" value={40} />
      <LinearProgress />
      <LinearProgress variant="determinate" value={40} />
    </Stack>
  )
}

export const section: GallerySection = {
  title: 'Indicators',
  examples: {
    'connection gate': Gate,
    'count-down': CountDown,
    'small and moving': Small,
    progress: Progress,
  },
}
