import DoneAllRounded from '@mui/icons-material/DoneAllRounded'
import PercentRounded from '@mui/icons-material/PercentRounded'
import TimelapseRounded from '@mui/icons-material/TimelapseRounded'
import { Stack, Typography } from '@mui/material'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { IconBadge } from '@/presentation/shared/feedback/icon_badge'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { Metrics } from './metrics'
import { RunSurface } from './run_surface'

interface RunSummaryProps {
  title: TextKey
  isIncomplete?: boolean
  done: number
  total: number
  notes?: string | null
}

/** How much of a session was done. */
export function RunSummary({ title, isIncomplete = false, done, total, notes }: RunSummaryProps) {
  const translate = useTranslate()
  const percent = total === 0 ? 0 : Math.floor((100 * done) / total)
  return (
    <Stack spacing="16px" sx={{ alignItems: 'center', paddingBlock: '16px' }}>
      <IconBadge icon={isIncomplete ? TimelapseRounded : DoneAllRounded} size={96} iconSize={56} />
      <Typography
        variant="headlineMedium"
        component="h2"
        sx={({ roles }) => ({ textAlign: 'center', fontWeight: 800, color: roles.onSurface })}
      >
        {translate.get(title)}
      </Typography>
      <Stack sx={{ alignSelf: 'stretch' }}>
        <RunSurface isEmphasized>
          <Metrics
            metrics={[
              { icon: DoneAllRounded, text: translate.get('workout.report.stages', { done, total }) },
              { icon: PercentRounded, text: translate.get('label.percent', { n: percent }) },
            ]}
          />
        </RunSurface>
      </Stack>
      {notes && (
        <WrittenText variant="bodyLarge" sx={{ alignSelf: 'stretch' }}>
          {notes}
        </WrittenText>
      )}
    </Stack>
  )
}
