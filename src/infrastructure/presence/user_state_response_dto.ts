import { FormatException } from '@/core/exceptions/format_exception'
import { anyInteger, anyText, boolean, integer, object, orNull, readable } from '@/core/json/json_reader'
import type { UserState } from '@/domain/presence/user_state'

const readUserState = object<UserState>((field, { hasBlockedMe }) => {
  // There is no default for this value: it decides whether messages may be sent to the user.
  if (typeof hasBlockedMe !== 'boolean') {
    throw new FormatException('User state is missing a valid hasBlockedMe')
  }
  return {
    userId: field('userId', anyText, ''),
    isOnline: field('isOnline', boolean, false),
    lastSeen: field('lastSeen', integer, null),
    hasBlockedMe,
    iBlockedPeer: field('iBlockedPeer', boolean, null),
    isDeleted: field('isDeleted', boolean, false),
    keyVersion: field('keyVersion', orNull(anyInteger), null),
    blockVerified: true,
    presenceKnown: true,
  }
})

export const readUserStateResponse = object((field) => field('states', readable(readUserState), []))
