import { useBackRefusal, useClose, useNavigator, useRoute } from '@/platform/navigation/navigator_view'
import { UnsavedChangesDialog } from './unsaved_changes_dialog'

interface UnsavedChanges {
  isDirty: boolean
  /** Until it is done, nothing closes. */
  isSaving?: boolean
  /** Absent where nothing is saved but chosen: the question then offers to go on. */
  save?: () => unknown
}

/** Asks before changes are lost, whatever way the page or sheet is left. */
export function useUnsavedChanges({ isDirty, isSaving = false, save }: UnsavedChanges): void {
  const navigator = useNavigator()
  const route = useRoute()
  const close = useClose()
  const ask = async () => {
    if (isSaving) return
    const action = await UnsavedChangesDialog.show(navigator, { continueEditing: !save }, route)
    if (action === 'discard') close()
    if (action === 'save') await save?.()
  }
  useBackRefusal(isDirty || isSaving, ask)
}
