/** The personal details that a user can show to everyone or keep to their coach and themselves. */
export const profileInfoFields = [
  'fullName',
  'birthDate',
  'gender',
  'location',
  'height',
  'weight',
  'bloodType',
] as const

export type ProfileInfoField = (typeof profileInfoFields)[number]

/** The fields that everyone sees. */
export type ProfileVisibility = ReadonlySet<ProfileInfoField>
