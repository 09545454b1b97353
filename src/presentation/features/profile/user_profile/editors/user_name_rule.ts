import type { TextKey } from '@/core/texts/text_table'

export const shortestUserName = 3
export const longestUserName = 20

/** Returns what is wrong with a user name, or null. An empty one is allowed. */
export function findUserNameError(userName: string): TextKey | null {
  if (userName === '') return null
  if (userName.length < shortestUserName) return 'error.username_too_short'
  if (userName.length > longestUserName) return 'error.username_too_long'
  return /^[a-z][a-z0-9]*$/.test(userName) ? null : 'error.username_invalid_format'
}
