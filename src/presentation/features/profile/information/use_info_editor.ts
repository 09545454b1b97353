import { useRef, useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { hasBeenSaved, type UserProfileInfo } from '@/domain/profile/user_profile_info'
import { equalValues } from '@/platform/state_holders/equal_values'
import { useCubitState } from '@/platform/state_holders/hooks'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { useAppForm } from '@/presentation/shared/forms/app_form'
import { editOf, formOf, type ProfileInfoForm, rebaseForm } from './profile_info_form'
import type { UserProfileInfoCubit } from './user_profile_info_cubit'

/** The state of the form for the personal details, with the functions that change, save and reset it. */
export function useInfoEditor(cubit: UserProfileInfoCubit, info: UserProfileInfo) {
  const translate = useTranslate()
  const fields = useAppForm()
  const [form, setForm] = useState(() => formOf(info))
  const [basis, setBasis] = useState(info)
  if (basis !== info) {
    setBasis(info)
    setForm(rebaseForm(form, basis, info))
  }
  const { isTouched, cityId, countryId } = useCubitState(cubit.place)
  const isPlaceChanged = isTouched && (cityId !== info.cityId || (countryId !== null && cityId === null))
  const isChangeOpen = useCubitState(cubit, (state) => state.isChangeOpen)
  const isDirty = isChangeOpen || isPlaceChanged || !equalValues(editOf(form), editOf(formOf(info)))

  /** Returns whether everything is saved now. */
  const save = async (): Promise<boolean> => {
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
    if (!fields.validate()) return false
    if (!isDirty && hasBeenSaved(info)) return true
    if (!(await cubit.save(editOf(form)))) return false
    reset()
    SnackBarHelper.show(translate.get('info.profile_saved'), { type: 'success' })
    return true
  }
  // Newer details can arrive while a dialog asks the user whether to save. So the returned `save` calls the latest one.
  const latest = useRef(save)
  latest.current = save
  /** Replaces the user's changes with the stored details. The place follows when the details are loaded next. */
  const reset = () => {
    if (cubit.state.info) setForm(formOf(cubit.state.info))
    cubit.place.drop()
  }
  const change = (changes: Partial<ProfileInfoForm>) => setForm((before) => ({ ...before, ...changes }))
  return { fields, form, change, reset, isDirty, save: () => latest.current() }
}

export type InfoEditor = ReturnType<typeof useInfoEditor>

/** The props that all cards of the form have in common. */
export interface InfoFieldsProps extends Pick<InfoEditor, 'form' | 'change'> {
  enabled: boolean
}
