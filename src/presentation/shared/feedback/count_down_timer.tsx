import TimerOutlined from '@mui/icons-material/TimerOutlined'
import { Box } from '@mui/material'
import { useEffect, useRef, useState } from 'react'
import { SecureTimeService } from '@/application/device/secure_time_service'
import { toCountdownString } from '@/core/formats/format_duration'
import { useTranslate } from '@/core/texts/translate'
import { withAlpha } from '@/core/theme/colors'
import { useService } from '@/platform/service_locator/use_service'
import { SteadyNumbers } from './steady_numbers'

interface CountDownTimerProps {
  endsAt: Date
  /** Called once, when no whole second is left. */
  onFinished: () => void
}

/** Shows the minutes and seconds that are left until a moment. */
export function CountDownTimer({ endsAt, onFinished }: CountDownTimerProps) {
  const { language } = useTranslate()
  const time = useService(SecureTimeService)
  const latest = useRef({ endsAt, onFinished })
  latest.current = { endsAt, onFinished }
  const [seconds, setSeconds] = useState(() => secondsUntil(endsAt, time.now()))
  useEffect(() => {
    const timer = setInterval(() => {
      const left = secondsUntil(latest.current.endsAt, time.now())
      setSeconds(left)
      if (left > 0) return
      clearInterval(timer)
      latest.current.onFinished()
    }, 1000)
    return () => clearInterval(timer)
  }, [time])
  return (
    <Box
      role="timer"
      sx={({ roles, typography }) => ({
        ...typography.bodyMedium,
        display: 'inline-flex',
        alignItems: 'center',
        gap: '8px',
        padding: '8px 16px',
        borderRadius: '8px',
        backgroundColor: withAlpha(roles.primaryContainer, 0.3),
        color: roles.primary,
        fontWeight: 600,
      })}
    >
      <TimerOutlined sx={{ fontSize: 20 }} />
      <SteadyNumbers text={toCountdownString(seconds, language)} />
    </Box>
  )
}

const secondsUntil = (moment: Date, now: number) => Math.max(0, Math.trunc((moment.getTime() - now) / 1000))
