import TimerOutlined from '@mui/icons-material/TimerOutlined'
import { Box } from '@mui/material'
import { useEffect, useRef, useState } from 'react'
import { localDigits } from '@/core/helpers/local_digits'
import { useTranslate } from '@/core/texts/translate'
import { withAlpha } from '@/core/theme/colors'

interface CountDownTimerProps {
  endsAt: Date
  /** Called once, at the first second that finds no time left. */
  onFinished: () => void
}

/** The minutes and seconds until a moment. */
export function CountDownTimer({ endsAt, onFinished }: CountDownTimerProps) {
  const { language } = useTranslate()
  const latest = useRef({ endsAt, onFinished })
  latest.current = { endsAt, onFinished }
  const [seconds, setSeconds] = useState(() => secondsUntil(endsAt))
  useEffect(() => {
    const timer = setInterval(() => {
      const left = secondsUntil(latest.current.endsAt)
      setSeconds(left)
      if (left > 0) return
      clearInterval(timer)
      latest.current.onFinished()
    }, 1000)
    return () => clearInterval(timer)
  }, [])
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
        fontVariantNumeric: 'tabular-nums',
      })}
    >
      <TimerOutlined sx={{ fontSize: 20 }} />
      {localDigits(minutesAndSeconds(seconds), language)}
    </Box>
  )
}

const secondsUntil = (moment: Date) => Math.max(0, Math.trunc((moment.getTime() - Date.now()) / 1000))

const minutesAndSeconds = (seconds: number) =>
  [Math.trunc(seconds / 60), seconds % 60].map((part) => String(part).padStart(2, '0')).join(':')
