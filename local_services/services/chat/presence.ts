/*
 * Works out whether users are online and when they were last seen, from the point of view of one
 * viewer. An HTTP route answers once. Over the socket, a subscription is stored for the connection
 * and answered with a snapshot, after which changes of the followed users are passed on. All of
 * these go through `presenceOf`, so a block has the same effect on each.
 */
import { fields, list, text } from '../../frame/fields.ts'
import { readBody, type Service } from '../../frame/service.ts'
import type { Listener } from '../../frame/socket_connection.ts'
import { keyVersionOf } from '../identities.ts'
import { hasBlocked } from './blocks.ts'

const followFields = fields({ userIds: list(text, 15) })

/** Tells who is online: once on request, or continuously over the socket. */
export const presence: Service = {
  path: '/chat/api',
  start(http, { accounts, socket, state, signedIn }) {
    /** The ids of the users that each connection follows. They are forgotten with the connection. */
    const followed = new WeakMap<Listener, Set<string>>()

    /** A user who has blocked the viewer seems to be offline. */
    const presenceOf = (userId: string, viewerId: string) => {
      const isHidden = hasBlocked(state, userId, viewerId)
      return {
        userId,
        isOnline: !isHidden && socket.isOnline(userId),
        lastSeen: isHidden ? null : socket.lastSeen(userId),
      }
    }

    http.post('/users/state', signedIn, (c) => {
      const viewerId = c.var.session.userId
      const { userIds } = readBody(c, fields({ userIds: list(text) }))
      // An id without an account gives false for `isDeleted`, because only a numeric `deletedAt`
      // counts.
      return c.json({
        states: userIds.map((userId) => ({
          ...presenceOf(userId, viewerId),
          hasBlockedMe: hasBlocked(state, userId, viewerId),
          iBlockedPeer: hasBlocked(state, viewerId, userId),
          isDeleted: typeof accounts.find(userId)?.deletedAt === 'number',
          keyVersion: keyVersionOf(state, userId),
        })),
      })
    })

    socket.on('presence.subscribe', ({ userId, connection, read, accept }) => {
      const { userIds } = read(followFields)
      // New ids are added to those already followed. After A and B, a push with C leads to a set
      // of A, B and C, but its snapshot contains only C.
      followed.set(connection, new Set([...(followed.get(connection) ?? []), ...userIds]))
      accept()
      const states = userIds.map((peerId) => presenceOf(peerId, userId))
      connection.send('presence.snapshot', { forUserId: userId, states })
    })

    socket.on('presence.unsubscribe', ({ connection, read, accept }) => {
      // Does nothing for a connection that has not followed anybody.
      for (const userId of read(followFields).userIds) followed.get(connection)?.delete(userId)
      accept()
    })

    socket.onPresence((changedId) => {
      for (const listener of socket.listeners) {
        if (!followed.get(listener)?.has(changedId)) continue
        const forUserId = listener.userId
        // Worked out for each listener separately, because the same change looks different to a
        // viewer whom the user has blocked.
        listener.send('presence.changed', { forUserId, ...presenceOf(changedId, forUserId) })
      }
    })
  },
}
