import { Button, DialogActions, DialogContent, DialogTitle, Stack, Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import type { NewAssignment } from '@/domain/workout/assignments/new_assignment'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { ProfileRefreshScope } from '@/presentation/shared/profile/refresh/profile_refresh_scope'
import { PersonRow } from '../shared/person_row'

interface ConfirmAssignmentProps {
  assignment: NewAssignment
  /** The first day and the end of the program, as text. */
  period: string
  /** The platform's share, in toman. */
  commission: number
}

function ConfirmAssignment({ assignment, period, commission }: ConfirmAssignmentProps) {
  const translate = useTranslate()
  const close = useClose<boolean>()
  const { athleteId, categoryId, name, amount } = assignment
  return (
    <ProfileRefreshScope categoryId={categoryId} showWorkspaceNames>
      <DialogTitle>{translate.get('workout.assign.confirm_title')}</DialogTitle>
      <DialogContent>
        <PersonRow userId={athleteId} showWorkspace />
        <Stack spacing="8px" sx={{ paddingTop: '8px' }}>
          <WrittenText variant="titleMedium" component="p">
            {name}
          </WrittenText>
          <Typography>{period}</Typography>
          <Typography>
            {amount === 0
              ? translate.get('workout.assign.free_confirm')
              : translate.get('workout.assign.paid_confirm', { amount })}
          </Typography>
          <Typography>{translate.get('workout.order.commission', { amount: commission })}</Typography>
          <Typography>{translate.get('workout.order.coach_net', { amount: amount - commission })}</Typography>
        </Stack>
      </DialogContent>
      <DialogActions>
        <Button variant="outlined" onClick={() => close(false)}>
          {translate.get('label.back')}
        </Button>
        <Button variant="filled" onClick={() => close(true)}>
          {translate.get('workout.assign.confirm')}
        </Button>
      </DialogActions>
    </ProfileRefreshScope>
  )
}

/** Shows the coach once more what the athlete gets and pays. Returns whether they confirm it. */
export const confirmAssignment = async (
  navigator: AppNavigator,
  question: ConfirmAssignmentProps,
): Promise<boolean> =>
  (await navigator.push<boolean>(() => <ConfirmAssignment {...question} />, { kind: 'dialog' })) === true
