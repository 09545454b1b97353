/** In the order of their numbers in the security service, from 0. */
export const profileGenders = ['unknown', 'male', 'female'] as const

export type ProfileGender = (typeof profileGenders)[number]
