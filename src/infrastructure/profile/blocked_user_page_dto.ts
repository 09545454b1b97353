import { FormatException } from '@/core/exceptions/format_exception'
import { list, object, text } from '@/core/json/json_reader'
import type { BlockedUserPage } from '@/domain/profile/block_repository'

export const readBlockedUserPage = object<BlockedUserPage>((field, json) => {
  const userIds = field('blockedUserIds', list(text), [])
  if (json.hasMore !== true) return { userIds, nextCursor: null }
  // Without a cursor the next page would be the first one again.
  if (typeof json.nextCursor !== 'string' || json.nextCursor === '') {
    throw new FormatException('Missing next blocked users cursor')
  }
  return { userIds, nextCursor: json.nextCursor }
})
