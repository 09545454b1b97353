/*
 * Draws a counter such as "45 / 50" above a bar that fills in proportion. The outer box picks one
 * color from the ratio, and both the text and the bar inherit it, so they change together.
 */
import { Box, Typography } from '@mui/material'
import { localDigits } from '@/core/formats/local_digits'
import { useTranslate } from '@/core/texts/translate'
import { SteadyNumbers } from '@/presentation/shared/feedback/steady_numbers'

interface LengthMeterProps {
  length: number
  maxLength: number
}

/** Shows how much of the allowed length a text has used. */
export function LengthMeter({ length, maxLength }: LengthMeterProps) {
  const { language } = useTranslate()
  // Capped at 1, so a text of 60 with a limit of 50 gives a full bar, not 120%.
  const ratio = Math.min(1, length / maxLength)
  // With a limit of 50, a length of 40 is still primary, 41 to 49 are tertiary, and 50 already
  // counts as an error.
  const role = length >= maxLength ? 'error' : ratio > 0.8 ? 'tertiary' : 'primary'
  return (
    <Box sx={({ roles }) => ({ color: roles[role] })}>
      <Typography variant="bodySmall" sx={{ color: 'inherit', fontWeight: 600 }}>
        <SteadyNumbers text={localDigits(String(length), language)} />
        {localDigits(` / ${maxLength}`, language)}
      </Typography>
      <Box
        sx={({ roles }) => ({
          height: 6,
          marginTop: '8px',
          overflow: 'hidden',
          borderRadius: '3px',
          backgroundColor: roles.surfaceContainerHighest,
        })}
      >
        <Box
          sx={{
            height: '100%',
            borderRadius: '3px',
            backgroundColor: 'currentcolor',
            transition: 'width 300ms cubic-bezier(0.215, 0.61, 0.355, 1)',
            '@starting-style': { width: 0 },
          }}
          style={{ width: `${ratio * 100}%` }}
        />
      </Box>
    </Box>
  )
}
