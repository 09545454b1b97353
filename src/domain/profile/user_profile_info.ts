import { equalValues } from '@/platform/state_holders/equal_values'
import type { BloodType } from './blood_type'
import type { ProfileGender } from './profile_gender'
import type { ProfileVisibility } from './profile_visibility'

/** What a user has told about themselves. */
export interface UserProfileInfo {
  id: string
  /** Goes back with the next save: the service refuses one that is based on older details. */
  revision: number
  fullName: string | null
  nationalId: string | null
  isNationalIdVerified: boolean
  /** Local midnight of the day. */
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

/** Nobody knows yet whether the national ID is the user's own. */
export const isIdentityUnproven = ({ nationalId, isNationalIdVerified }: UserProfileInfo): boolean =>
  Boolean(nationalId) && !isNationalIdVerified

/** Who has told nothing yet begins with what lets others find them. */
export function visibilityForEditing(info: UserProfileInfo): ProfileVisibility {
  return hasBeenSaved(info) ? info.visibility : new Set(['birthDate', 'gender'])
}

/** The rest comes from the service. */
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

/** What the user can change. */
export type UserProfileInfoEdit = Pick<UserProfileInfo, (typeof editable)[number]>

/** Which of it differs. */
export const changesBetween = (one: UserProfileInfoEdit, other: UserProfileInfoEdit) =>
  editable.filter((field) => !equalValues(one[field], other[field]))
