import { Button, DialogActions, DialogContent, DialogTitle, Typography } from '@mui/material'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'

interface RequestAcceptanceBlockedProps {
  reason: TextKey
  canViewCoach: boolean
}

/** Says why a request cannot be accepted now. Closes with true if the user wants to see the current coach. */
export function RequestAcceptanceBlockedDialog({ reason, canViewCoach }: RequestAcceptanceBlockedProps) {
  const translate = useTranslate()
  const close = useClose<boolean>()
  return (
    <>
      <DialogTitle>{translate.get('sports.relationship.acceptance_blocked_title')}</DialogTitle>
      <DialogContent>
        <Typography variant="bodyMedium">{translate.get(reason)}</Typography>
      </DialogContent>
      <DialogActions>
        <Button onClick={() => close(false)}>{translate.get('label.close')}</Button>
        {canViewCoach && (
          <Button variant="filled" onClick={() => close(true)}>
            {translate.get('sports.relationship.view_current_coach')}
          </Button>
        )}
      </DialogActions>
    </>
  )
}

RequestAcceptanceBlockedDialog.show = (navigator: AppNavigator, props: RequestAcceptanceBlockedProps) =>
  navigator.push<boolean>(() => <RequestAcceptanceBlockedDialog {...props} />, { kind: 'dialog' })
