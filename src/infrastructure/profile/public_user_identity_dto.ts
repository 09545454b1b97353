import { isTrue, object, text } from '@/core/json/json_reader'

/** The name under which a user may be shown. */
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
