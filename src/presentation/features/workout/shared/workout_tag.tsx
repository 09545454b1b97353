import { Box, type SvgIcon, type SxProps, type Theme, Typography } from '@mui/material'
import { atMostLines } from '@/core/theme/at_most_lines'

interface WorkoutTagProps {
  text: string
  icon?: typeof SvgIcon
  /** In pixels at the default font size. If it is null, the tag can become as wide as its container. */
  maxWidth?: number | null
  /** Replaces the default colours. */
  sx?: SxProps<Theme>
}

/** A short fact on a background of its own. Shows two lines at most; a tooltip has the whole text. */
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
