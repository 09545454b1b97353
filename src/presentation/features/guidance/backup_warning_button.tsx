/*
 * Warns about a missing backup in two stages: an icon button opens a dialog, and the dialog's
 * result decides what follows. The button pushes `BackupWarning` through the navigator and waits
 * for it to close. Only if it closes with true does the button call `openBackup`, which the caller
 * supplies.
 */
import KeyOffRounded from '@mui/icons-material/KeyOffRounded'
import { Button, DialogActions, DialogContent, DialogTitle, IconButton, Tooltip } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { useClose, useNavigator } from '@/platform/navigation/navigator_view'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import type { BackupAwarenessCubit } from './backup_awareness_cubit'
import { BackupExplanation } from './backup_explanation'

interface BackupWarningButtonProps {
  /**
   * A factory, not an instance, because the button hands it to `useOwned` and so holds a cubit of
   * its own.
   */
  createCubit: () => BackupAwarenessCubit
  openBackup: () => void
}

/** A button for an app bar. It is shown only if the key of the account's messages is known to have no backup. */
export function BackupWarningButton({ createCubit, openBackup }: BackupWarningButtonProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const hasBackup = useCubitState(useOwned(createCubit))
  // The comparison is with false, so that a state that is not known yet hides the button too. The
  // hooks stand above this return, since React needs them in the same order in each render.
  if (hasBackup !== false) return null
  const explain = async () => {
    // Resolves when the dialog closes. Its close button passes no value, so `isWanted` is then
    // falsy and nothing opens.
    const isWanted = await navigator.push<boolean>(() => <BackupWarning />, { kind: 'dialog' })
    if (isWanted) openBackup()
  }
  return (
    <Tooltip title={translate.get('guide.backup.missing')}>
      <IconButton color="inherit" onClick={explain}>
        <KeyOffRounded />
      </IconButton>
    </Tooltip>
  )
}

/** Closes with true if the user wants to create a backup. */
function BackupWarning() {
  const translate = useTranslate()
  const close = useClose<boolean>()
  return (
    <>
      <DialogTitle>{translate.get('guide.backup.title')}</DialogTitle>
      <DialogContent>
        <BackupExplanation />
      </DialogContent>
      <DialogActions>
        <Button onClick={() => close()}>{translate.get('label.close')}</Button>
        <Button variant="filled" onClick={() => close(true)}>
          {translate.get('guide.backup.create')}
        </Button>
      </DialogActions>
    </>
  )
}
