/*
 * Keeps a list of blocked ids per user in the shared state, which signed-in users read and change
 * over HTTP. Blocking and unblocking both go through setBlocked, which stores the new list before
 * it tells both people. Other chat code asks hasBlocked, which reads the same table, so a change
 * counts from the next call.
 */
import { fields, optional, text } from '../../frame/fields.ts'
import { Refusal } from '../../frame/refusal.ts'
import { type Frame, readQuery, type Service } from '../../frame/service.ts'
import type { State } from '../../frame/state.ts'

/** Each user's blocked users, in the order in which they were blocked. */
const blocksIn = (state: State) => state.table<string[]>('blocks')

export const hasBlocked = (state: State, userId: string, peerUserId: string): boolean =>
  blocksIn(state).get(userId)?.includes(peerUserId) ?? false

const pageSize = 50

export function setBlocked(
  { accounts, socket, state }: Frame,
  userId: string,
  peerUserId: string,
  isBlocked: boolean,
) {
  if (peerUserId === userId) throw new Refusal('chat.block.self')
  accounts.get(peerUserId)
  const blocks = blocksIn(state)
  // Taking the peer out first prevents duplicates: with [a, b], blocking a again gives [b, a].
  // Unblocking someone who is not in the list leaves it as it was.
  const others = (blocks.get(userId) ?? []).filter((blocked) => blocked !== peerUserId)
  blocks.set(userId, isBlocked ? [...others, peerUserId] : others)
  socket.send(userId, 'user.block.changed', { forUserId: userId, peerUserId, hasBlocked: isBlocked })
  socket.send(peerUserId, 'user.block.changed', {
    forUserId: peerUserId,
    peerUserId: userId,
    hasBlockedMe: isBlocked,
  })
  return { blockerUserId: userId, blockedUserId: peerUserId, isBlocked }
}

export const blocks: Service = {
  path: '/chat/api',
  start(http, frame) {
    const { state, signedIn } = frame
    const blocks = blocksIn(state)

    http.get('/blocks', signedIn, (c) => {
      const { cursor } = readQuery(c, fields({ cursor: optional(text) }))
      const all = blocks.get(c.var.session.userId) ?? []
      // An unknown cursor, such as a user unblocked between two pages, gives -1 + 1 = 0, so the
      // list starts again from the beginning.
      const start = cursor === undefined ? 0 : all.indexOf(cursor) + 1
      const blockedUserIds = all.slice(start, start + pageSize)
      // With exactly 50 ids there is no further page. With 51, the cursor is the 50th id.
      const hasMore = start + pageSize < all.length
      return c.json({ blockedUserIds, hasMore, nextCursor: hasMore ? blockedUserIds.at(-1) : null })
    })

    http.post('/blocks/:userId', signedIn, (c) =>
      c.json(setBlocked(frame, c.var.session.userId, c.req.param('userId'), true)),
    )

    http.delete('/blocks/:userId', signedIn, (c) =>
      c.json(setBlocked(frame, c.var.session.userId, c.req.param('userId'), false)),
    )
  },
}
