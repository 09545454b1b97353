import FitnessCenterRounded from '@mui/icons-material/FitnessCenterRounded'
import RepeatRounded from '@mui/icons-material/RepeatRounded'
import SpeedRounded from '@mui/icons-material/SpeedRounded'
import { Box, type SvgIcon, Typography } from '@mui/material'
import { tileColor } from '../shared/workout_set_card'

export interface Metric {
  readonly icon: typeof SvgIcon
  readonly text: string
}

/** Adds icons to the texts of `describePrescription`: the first is the target, the second usually the load. */
export const metricsOf = (texts: readonly string[]): Metric[] =>
  texts.map((text, place) => ({ icon: [RepeatRounded, FitnessCenterRounded][place] ?? SpeedRounded, text }))

/** Facts in large letters, to be read from a distance. Each line holds as many as fit. */
export function Metrics({ metrics }: { metrics: readonly Metric[] }) {
  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '8px' }}>
      {metrics.map(({ icon: Icon, text }) => (
        <Box
          key={text}
          sx={({ roles }) => ({
            display: 'flex',
            alignItems: 'center',
            gap: '8px',
            flex: '1 1 auto',
            maxWidth: '100%',
            padding: '12px',
            borderRadius: '12px',
            backgroundColor: tileColor(roles),
          })}
        >
          <Icon color="primary" />
          <Typography variant="headlineSmall" component="span" sx={{ minWidth: 0, fontWeight: 700 }}>
            {text}
          </Typography>
        </Box>
      ))}
    </Box>
  )
}
