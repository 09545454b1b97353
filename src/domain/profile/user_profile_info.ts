import { equalValues } from '@/platform/state_holders/equal_values'
import type { BloodType } from './blood_type'
import type { ProfileGender } from './profile_gender'
import type { ProfileVisibility } from './profile_visibility'

/** The personal details of a user. */
export interface UserProfileInfo {
  id: string
  /** Has to be sent with the next save. The service refuses changes that are based on an older revision. */
  revision: number
  fullName: string | null
  nationalId: string | null
  isNationalIdVerified: boolean
  /** Midnight of the day of birth, in the local time zone. */
  birthDate: Date | null
  gender: ProfileGender
  cityId: string | null
  cityName: string | null
  provinceName: string | null
  countryName: string | null
  countryCode: string | null
  heightCm: number | null
  weightKg: number | null
  bloodType: BloodType | null
  visibility: ProfileVisibility
}

const nobody = '00000000-0000-0000-0000-000000000000'

export function hasBeenSaved({ id }: UserProfileInfo): boolean {
  return id !== '' && id !== nobody
}

/** Whether there is a national ID that was not verified as the user's own. */
export const isIdentityUnproven = ({ nationalId, isNationalIdVerified }: UserProfileInfo): boolean =>
  Boolean(nationalId) && !isNationalIdVerified

/**
 * Returns the details that the form shows as public. Before the first save, these are the birth date and the gender, so
 * that others can find the user by them.
 */
export function visibilityForEditing(info: UserProfileInfo): ProfileVisibility {
  return hasBeenSaved(info) ? info.visibility : new Set(['birthDate', 'gender'])
}

/** The service sets the fields that are not listed here. */
const editable = [
  'fullName',
  'nationalId',
  'birthDate',
  'gender',
  'cityId',
  'heightCm',
  'weightKg',
  'bloodType',
  'visibility',
] as const satisfies readonly (keyof UserProfileInfo)[]

/** The details that the user can change. */
export type UserProfileInfoEdit = Pick<UserProfileInfo, (typeof editable)[number]>

/** Returns the names of the fields that differ. */
export const changesBetween = (one: UserProfileInfoEdit, other: UserProfileInfoEdit) =>
  editable.filter((field) => !equalValues(one[field], other[field]))
