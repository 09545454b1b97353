import { isTrue, object, text } from '@/core/json/json_reader'

/** A user with their full name, which is null if they have none or if others may not see it. */
export interface PublicUserIdentityDto {
  userId: string
  isDeleted: boolean
  fullName: string | null
}

export const readPublicUserIdentity = object<PublicUserIdentityDto>((field) => ({
  userId: field('userId', text),
  isDeleted: field('isDeleted', isTrue),
  fullName: field('fullName', text, null),
}))
