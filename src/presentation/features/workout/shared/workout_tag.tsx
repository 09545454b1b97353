import { Box, type SvgIcon, type SxProps, type Theme, Typography } from '@mui/material'
import { atMostLines } from '@/core/theme/at_most_lines'

interface WorkoutTagProps {
  text: string
  icon?: typeof SvgIcon
  /** In pixels at the usual size of letters; null for as wide as its text. */
  maxWidth?: number | null
  /** Other colours than the quiet ones. */
  sx?: SxProps<Theme>
}

/** A short fact on a ground of its own. Two lines at most; whoever rests on it reads all of it. */
export function WorkoutTag({ text, icon: Icon, maxWidth = 160, sx }: WorkoutTagProps) {
  return (
    <Box
      title={text}
      sx={[
        ({ roles }) => ({
          display: 'inline-flex',
          alignItems: 'center',
          gap: '4px',
          maxWidth: maxWidth === null ? '100%' : `min(${maxWidth / 16}rem, 100%)`,
          padding: '4px 10px',
          borderRadius: '20px',
          backgroundColor: roles.surfaceContainerHighest,
          color: roles.onSurfaceVariant,
        }),
        ...(Array.isArray(sx) ? sx : [sx]),
      ]}
    >
      {Icon && <Icon sx={{ flexShrink: 0, fontSize: 15 }} />}
      <Typography component="span" variant="labelMedium" sx={clamped}>
        {text}
      </Typography>
    </Box>
  )
}

const clamped = {
  ...atMostLines(2),
  color: 'inherit',
} as const
