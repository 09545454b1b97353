/*
 * Runs `removesReplyTo` over a table of reply ids against a removal that names message 3 and
 * varies only in boundary and unsent flag.
 */
import { expect, it } from 'vitest'
import { messageId } from '@/domain/value_objects/test/sample_ids'
import { removesReplyTo } from './chat_reply_removal'

// An empty id counts as unsent, like null: the flag alone decides, and boundary 9 is not compared.
it.each<[id: string | null, boundary: string | null, includesUnsent: boolean, goes: boolean]>([
  [null, null, true, true],
  ['', messageId(9), false, false],
  [messageId(3), null, false, true],
  [messageId(4), null, false, false],
  [messageId(4), messageId(4), false, true],
  [messageId(5), messageId(4), true, false],
  ['no position', messageId(4), false, false],
])(
  'a reply to %j goes with message 3, up to %j, unsent ones: %s: %s',
  (id, boundary, includesUnsent, goes) => {
    const removal = { peerUserId: 'p', messageIds: new Set([messageId(3)]), boundary, includesUnsent }
    expect(removesReplyTo(removal, id)).toBe(goes)
  },
)
