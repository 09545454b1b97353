import type { TextKey } from '@/core/texts/text_table'

export const shortestUserName = 3
export const longestUserName = 20

/** What is wrong with a user name. None at all is fine. */
export function findUserNameError(userName: string): TextKey | null {
  if (userName === '') return null
  if (userName.length < shortestUserName) return 'error.username_too_short'
  if (userName.length > longestUserName) return 'error.username_too_long'
  return /^[a-z][a-z0-9]*$/.test(userName) ? null : 'error.username_invalid_format'
}
