import { Button, DialogActions, DialogContent, DialogTitle, Stack, Typography } from '@mui/material'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'

const personalReasons = [
  'self_assigned',
  'cancelled',
  'calendar_end',
  'target_reached',
  'relationship_ended',
  'coach_deleted',
  'athlete_deleted',
] as const

const warningCodes = [
  'after_end',
  'before_start',
  'different_day',
  'different_order',
  'extra',
  'short_interval',
  'supervision_unknown',
  'supervision_unverified',
  ...personalReasons.map((reason) => `personal_${reason}` as const),
] as const

/** Returns the text for a warning, or null if its code is unknown here. */
export function warningKey(code: string): TextKey | null {
  const known = warningCodes.find((one) => one === code)
  return known ? `workout.execution.warning.${known}` : null
}

/** Tells what is unusual about a run before it begins or continues. */
function ConfirmStartDialog({ warnings }: { warnings: readonly TextKey[] }) {
  const translate = useTranslate()
  const close = useClose<boolean>()
  return (
    <>
      <DialogTitle>{translate.get('workout.execution.confirm_start')}</DialogTitle>
      <DialogContent>
        <Stack spacing="8px">
          {warnings.map((warning) => (
            <Typography key={warning}>{translate.get(warning)}</Typography>
          ))}
        </Stack>
      </DialogContent>
      <DialogActions>
        <Button onClick={() => close(false)}>{translate.get('label.back')}</Button>
        <Button variant="filled" onClick={() => close(true)}>
          {translate.get('workout.execution.continue')}
        </Button>
      </DialogActions>
    </>
  )
}

/** Shows the warnings whose codes are known here, if there are any, and returns whether to open the run. */
export async function confirmStart(navigator: AppNavigator, codes: readonly string[]): Promise<boolean> {
  const warnings = codes.map(warningKey).filter((key) => key !== null)
  if (warnings.length === 0) return true
  const answer = await navigator.push<boolean>(() => <ConfirmStartDialog warnings={warnings} />, {
    kind: 'dialog',
  })
  return answer === true
}
