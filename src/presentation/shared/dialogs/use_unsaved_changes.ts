import {
  useBackRefusal,
  useClose,
  useNavigator,
  useRoute,
  useStayWhile,
} from '@/platform/navigation/navigator_view'
import { UnsavedChangesDialog } from './unsaved_changes_dialog'

interface UnsavedChanges {
  isDirty: boolean
  /** While this is true, the user cannot leave the page. */
  isSaving?: boolean
  /** Called if the user chooses to save. Without it, the dialog offers to continue editing instead. */
  save?: () => unknown
}

/** Asks before the user leaves a page, sheet or dialog with unsaved changes by "back", a swipe, or a tap beside it. */
export function useUnsavedChanges({ isDirty, isSaving = false, save }: UnsavedChanges): void {
  const navigator = useNavigator()
  const route = useRoute()
  const close = useClose()
  const ask = async () => {
    const action = await UnsavedChangesDialog.show(navigator, { continueEditing: !save }, route)
    if (action === 'discard') close()
    if (action === 'save') await save?.()
  }
  useBackRefusal(isDirty && !isSaving, ask)
  useStayWhile(isSaving)
}
