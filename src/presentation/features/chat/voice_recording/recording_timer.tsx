import MicOffRounded from '@mui/icons-material/MicOffRounded'
import MicRounded from '@mui/icons-material/MicRounded'
import { Box } from '@mui/material'
import { keyframes } from '@mui/material/styles'
import { useEffect, useState } from 'react'
import { localDigits } from '@/core/formats/local_digits'
import { useTranslate } from '@/core/texts/translate'
import { withAlpha } from '@/core/theme/colors'
import { SteadyNumbers } from '@/presentation/shared/feedback/steady_numbers'
import { type RecordingState, recordedTime } from './recording_gesture'
import { formatRecordedTime } from './release'

const tenth = 100

const shine = keyframes`from { background-position-x: 200% } to { background-position-x: -100% }`
const pulse = keyframes`from { scale: 0.85 } to { scale: 1.15 }`

/** Shows how long the recording already is. */
export function RecordingTimer({ recording }: { recording: RecordingState }) {
  const { language } = useTranslate()
  const [time, setTime] = useState(0)
  useEffect(() => {
    const ticking = setInterval(() => setTime(recordedTime(recording)), tenth)
    return () => clearInterval(ticking)
  }, [recording])
  return (
    <Box
      role="timer"
      sx={({ roles }) => ({
        position: 'absolute',
        left: 16,
        top: '50%',
        translate: '0 -50%',
        display: 'flex',
        alignItems: 'center',
        gap: '8px',
        padding: '4px 12px 4px 4px',
        borderRadius: '20px',
        color: roles.onSurface,
        fontSize: '0.9375rem',
        fontWeight: 600,
        background: `linear-gradient(90deg, transparent, ${withAlpha(roles.onSurface, 0.15)}, transparent) 0 0 / 200% 100%`,
        animation: `${shine} 2.5s ease-in-out infinite`,
        '& svg': { animation: `${pulse} 1s ease-in-out infinite alternate` },
      })}
    >
      {recording.heardTime === null ? <MicRounded /> : <MicOffRounded color="error" />}
      <SteadyNumbers text={localDigits(formatRecordedTime(time), language)} />
    </Box>
  )
}
