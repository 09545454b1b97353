import InfoOutlined from '@mui/icons-material/InfoOutlined'
import {
  Button,
  DialogActions,
  DialogContent,
  DialogTitle,
  IconButton,
  Stack,
  Typography,
} from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import type { WorkoutSetRow } from '@/domain/workout/programs/program_tree'
import { useClose, useNavigator } from '@/platform/navigation/navigator_view'

type Intensity = Pick<WorkoutSetRow, 'targetRpe' | 'targetRir'>

/** Explains the measures of effort that the row uses: RPE, RIR or both. Hidden if it uses neither. */
export function IntensityInfoButton({ targetRpe, targetRir }: Intensity) {
  const translate = useTranslate()
  const navigator = useNavigator()
  if (targetRpe === null && targetRir === null) return null
  return (
    <IconButton
      size="small"
      aria-label={translate.get('workout.set.intensity_info')}
      onClick={() =>
        void navigator.push(() => <IntensityInfo targetRpe={targetRpe} targetRir={targetRir} />, {
          kind: 'dialog',
        })
      }
    >
      <InfoOutlined />
    </IconButton>
  )
}

function IntensityInfo({ targetRpe, targetRir }: Intensity) {
  const translate = useTranslate()
  const close = useClose()
  const measures = [
    targetRpe !== null && (['workout.set.target_rpe', 'workout.set.rpe_example'] as const),
    targetRir !== null && (['workout.set.target_rir', 'workout.set.rir_example'] as const),
  ].filter((measure) => measure !== false)
  return (
    <>
      <DialogTitle>{translate.get('workout.set.intensity_info')}</DialogTitle>
      <DialogContent>
        <Stack spacing="16px">
          {measures.map(([title, example]) => (
            <div key={title}>
              <Typography variant="titleSmall">{translate.get(title)}</Typography>
              <Typography variant="bodyMedium">{translate.get(example)}</Typography>
            </div>
          ))}
        </Stack>
      </DialogContent>
      <DialogActions>
        <Button onClick={() => close()}>{translate.get('label.close')}</Button>
      </DialogActions>
    </>
  )
}
