import AddRounded from '@mui/icons-material/AddRounded'
import CheckCircleOutlineRounded from '@mui/icons-material/CheckCircleOutlineRounded'
import PauseRounded from '@mui/icons-material/PauseRounded'
import TimerOutlined from '@mui/icons-material/TimerOutlined'
import { Box, Button, CircularProgress, IconButton, LinearProgress, Stack, Typography } from '@mui/material'
import { useEffect, useState } from 'react'
import { toCountdownString } from '@/core/formats/format_duration'
import { useTranslate } from '@/core/texts/translate'
import type { RunningRest } from '@/domain/workout/runs/run_position'
import { SteadyNumbers } from '@/presentation/shared/feedback/steady_numbers'
import { ScaleDown } from '@/presentation/shared/layout/scale_down'

interface RestCountdownProps {
  rest: RunningRest
  secondsLeft: () => number
  isPaused: boolean
  onExtend: () => void
  /** Takes little space, because the preparation for the next group is shown below. */
  isCompact: boolean
}

/** Counts down a rest. Has a timer of its own, so that nothing else on the page renders with each second. */
export function RestCountdown({ rest, secondsLeft, isPaused, onExtend, isCompact }: RestCountdownProps) {
  const translate = useTranslate()
  const seconds = useSeconds(rest, secondsLeft, isPaused)
  const left = rest.seconds > 0 ? Math.min(seconds / rest.seconds, 1) : 1
  const time = toCountdownString(seconds, translate.language)
  const Icon = isPaused ? PauseRounded : TimerOutlined
  const label = translate.get(rest.label)
  const extend = translate.get('workout.focus.extend')

  if (isCompact) {
    return (
      <Box
        sx={({ roles }) => ({
          padding: '16px',
          borderRadius: '20px',
          backgroundColor: roles.surfaceContainerLow,
        })}
      >
        <Box sx={{ display: 'flex', alignItems: 'center', gap: '12px' }}>
          <Icon color="primary" />
          <Typography sx={{ flex: 1, fontWeight: 600 }}>{label}</Typography>
          <Typography role="timer" dir="ltr" variant="headlineMedium" component="span" sx={timeStyle}>
            <SteadyNumbers text={time} />
          </Typography>
          <IconButton aria-label={extend} onClick={onExtend}>
            <AddRounded />
          </IconButton>
        </Box>
        <LinearProgress
          variant="determinate"
          value={100 * left}
          aria-hidden
          sx={{ height: 6, marginTop: '12px', borderRadius: 3, '& > *': drawnOnce }}
        />
        {isPaused && (
          <Typography sx={{ marginTop: '12px' }}>{translate.get('workout.guided.paused')}</Typography>
        )}
      </Box>
    )
  }
  return (
    <Stack sx={{ alignItems: 'center', gap: '8px', paddingBlock: '8px', textAlign: 'center' }}>
      <Box sx={({ roles }) => ({ display: 'flex', gap: '8px', color: roles.primary })}>
        <CheckCircleOutlineRounded />
        <Typography sx={{ color: 'inherit', fontWeight: 600 }}>
          {translate.get('workout.focus.saved')}
        </Typography>
      </Box>
      <Typography
        variant="headlineMedium"
        component="h2"
        sx={({ roles }) => ({ fontWeight: 800, color: roles.onSurface })}
      >
        {label}
      </Typography>
      <Typography variant="bodyLarge" sx={({ roles }) => ({ color: roles.onSurfaceVariant })}>
        {translate.get(isPaused ? 'workout.guided.paused' : 'workout.focus.breathe')}
      </Typography>
      <Box sx={{ position: 'relative', display: 'grid', placeItems: 'center', marginBlock: '16px' }}>
        <CircularProgress
          variant="determinate"
          value={100}
          size={ringSize}
          thickness={ringThickness}
          aria-hidden
          sx={({ roles }) => ({ position: 'absolute', color: roles.surfaceContainerHighest })}
        />
        <CircularProgress
          variant="determinate"
          value={100 * left}
          size={ringSize}
          thickness={ringThickness}
          aria-hidden
          sx={({ roles }) => ({
            color: isPaused ? roles.outline : roles.primary,
            '& circle': { strokeLinecap: 'round', ...drawnOnce },
          })}
        />
        <Stack sx={{ position: 'absolute', alignItems: 'center' }}>
          <Icon sx={({ roles }) => ({ color: isPaused ? roles.outline : roles.primary })} />
          <Box sx={{ maxWidth: `calc(0.8 * ${ringSize})` }}>
            <ScaleDown>
              <Typography role="timer" dir="ltr" variant="displayLarge" component="span" sx={timeStyle}>
                <SteadyNumbers text={time} />
              </Typography>
            </ScaleDown>
          </Box>
          <Typography variant="bodyLarge">{translate.get('workout.focus.remaining')}</Typography>
        </Stack>
      </Box>
      <Button size="large" startIcon={<AddRounded />} onClick={onExtend} sx={{ minHeight: 56 }}>
        {extend}
      </Button>
    </Stack>
  )
}

/** Grows with the font size, as far as the screen has room. */
const ringSize = 'min(14rem, 76vw, 42dvh)'
/** In the units of `CircularProgress`, which draws each ring 44 units wide and then scales it. */
const ringThickness = 1.4

/** Moves the progress once a second, without animation. This saves power, as the screen stays on meanwhile. */
const drawnOnce = { transition: 'none' }

const timeStyle = { fontWeight: 800, color: 'inherit' } as const

function useSeconds(rest: RunningRest, secondsLeft: () => number, isPaused: boolean): number {
  const [, setSeconds] = useState(secondsLeft)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each rest gets a new timer
  useEffect(() => {
    if (isPaused) return
    const timer = setInterval(() => setSeconds(secondsLeft()), 200)
    return () => clearInterval(timer)
  }, [rest, secondsLeft, isPaused])
  return secondsLeft()
}
