import { normalizeNumericInput, parseDecimal } from '@/core/formats/numeric_input'
import {
  type UserProfileInfo,
  type UserProfileInfoEdit,
  visibilityForEditing,
} from '@/domain/profile/user_profile_info'
import { equalValues } from '@/platform/state_holders/equal_values'

/** The personal details as they stand in the form. */
export interface ProfileInfoForm
  extends Pick<UserProfileInfo, 'birthDate' | 'gender' | 'bloodType' | 'visibility'> {
  readonly fullName: string
  readonly nationalId: string
  readonly heightCm: string
  readonly weightKg: string
}

export function formOf(info: UserProfileInfo): ProfileInfoForm {
  const { birthDate, gender, bloodType } = info
  return {
    birthDate,
    gender,
    bloodType,
    visibility: visibilityForEditing(info),
    fullName: info.fullName ?? '',
    nationalId: info.nationalId ?? '',
    heightCm: String(info.heightCm ?? ''),
    weightKg: String(info.weightKg ?? ''),
  }
}

/** Returns the form for newer details. Fields that the user has edited keep their values, all others are updated. */
export function rebaseForm(form: ProfileInfoForm, before: UserProfileInfo, now: UserProfileInfo) {
  const old = formOf(before)
  const fields = Object.keys(old) as (keyof ProfileInfoForm)[]
  const typed = fields.filter((field) => !equalValues(form[field], old[field]))
  return { ...formOf(now), ...Object.fromEntries(typed.map((field) => [field, form[field]])) }
}

/** Returns the details to save. They are normalized, so that two forms can be compared by them. */
export function editOf(form: ProfileInfoForm): Omit<UserProfileInfoEdit, 'cityId'> {
  return {
    ...form,
    fullName: form.fullName.trim() || null,
    nationalId: normalizeNumericInput(form.nationalId).trim() || null,
    heightCm: readNumber(form.heightCm),
    weightKg: readNumber(form.weightKg),
  }
}

/** Returns null for an empty text, and for anything else that is not a number above zero. */
export function readNumber(text: string): number | null {
  const number = parseDecimal(text)
  return number !== null && number > 0 ? number : null
}
