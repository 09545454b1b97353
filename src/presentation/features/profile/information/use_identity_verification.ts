import { useTranslate } from '@/core/texts/translate'
import { isNationalId } from '@/domain/profile/national_id'
import { isIdentityUnproven } from '@/domain/profile/user_profile_info'
import { useHasStayed } from '@/platform/navigation/in_sight'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { UnsavedChangesDialog } from '@/presentation/shared/dialogs/unsaved_changes_dialog'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import type { InfoEditor } from './use_info_editor'
import type { UserProfileInfoCubit } from './user_profile_info_cubit'

interface IdentityVerification {
  cubit: UserProfileInfoCubit
  editor: InfoEditor
  /** Opens the page where users verify their national ID. Resolves when the page is closed. */
  openVerification: () => Promise<unknown>
  onSaved: () => void
  /** Called after a verification for which the user has discarded changes. By default, the form is reset. */
  onDiscarded?: () => void
}

/** Opens the verification of the national ID: by its button, and after a save that leaves the ID unverified. */
export function useIdentityVerification(options: IdentityVerification) {
  const { cubit, editor, openVerification, onSaved, onDiscarded } = options
  const translate = useTranslate()
  const navigator = useNavigator()
  const hasStayed = useHasStayed()

  const save = async (goOn = onSaved) => {
    if (!(await editor.save())) return
    const isUnproven = cubit.state.info !== null && isIdentityUnproven(cubit.state.info)
    if (isUnproven && hasStayed()) await openVerification()
    if (!cubit.isClosed) goOn()
  }
  const verify = async () => {
    if (!isNationalId(editor.form.nationalId)) {
      SnackBarHelper.show(translate.get('financial.invalid_national_id'), { type: 'warning' })
      return
    }
    const action = editor.isDirty ? await UnsavedChangesDialog.show(navigator) : 'none'
    if (action === undefined) return
    if (action === 'save') return save()
    await openVerification()
    if (cubit.isClosed) return
    if (action === 'discard' && onDiscarded) return onDiscarded()
    if (action === 'discard') editor.reset()
    // The user may have corrected the national ID on the verification page.
    await cubit.load()
  }
  return { save, verify }
}
