/*
 * Takes commands that change a conversation, and answers devices that ask which changes they have
 * missed. A command is checked against the fields of its action, carried out once under its
 * request id, accepted, and then answered with the resulting change. Missed changes come from two
 * logs: edits and deletions are kept with the conversation, clearings in a table with one log per
 * user.
 */
import { fields, oneOf, optional, text, uuid, variants, whole } from '../../frame/fields.ts'
import { once } from '../../frame/once.ts'
import type { Service } from '../../frame/service.ts'
import { describeChange, pageOf } from './change_log.ts'
import { clearConversation, conversationChangesIn } from './clearing.ts'
import { conversationBetween, ordinaryMessagesFor } from './conversations.ts'
import { bodyText } from './message.ts'
import { deleteMessage, editMessage } from './message_changes.ts'
import { readTimeId } from './time_id.ts'

const command = { requestId: uuid, peerUserId: text }

/**
 * Only an edit names the revision it expects. A deletion passes on just the message id, so it
 * applies to whatever text the message has by then.
 */
const commandFields = variants('action', {
  edit: fields({
    ...command,
    action: oneOf('edit'),
    messageId: readTimeId,
    expectedRevision: whole,
    value: bodyText,
    timed: optional(oneOf(true)),
  }),
  delete: fields({
    ...command,
    action: oneOf('delete'),
    messageId: readTimeId,
    timed: optional(oneOf(true)),
  }),
  clear: fields({ ...command, action: oneOf('clear'), scope: oneOf('everyone') }),
  deleteConversation: fields({
    ...command,
    action: oneOf('deleteConversation'),
    scope: oneOf('everyone', 'me'),
  }),
})

/** Carries out edits, deletions and clearings, and sends them later to devices that were offline. */
export const changes: Service = {
  path: '/chat/api',
  start(_http, frame) {
    const { state, socket } = frame

    socket.on('chat.mutate', ({ userId, connection, read, accept }) => {
      const request = read(commandFields)
      const { requestId, peerUserId } = request
      const people: [string, string] = [userId, peerUserId]
      // A repeated request id gets the first change back. Without this, a repeated edit would
      // fail, because its own first run has already raised the revision.
      const change = once({ state, userId, key: requestId, request }, () => {
        if (request.action === 'edit') {
          return editMessage(frame, people, request, connection)
        }
        if (request.action === 'delete') {
          return deleteMessage(frame, people, request.messageId, connection)
        }
        return clearConversation(frame, people, request, connection)
      })
      // Accepting comes after the change, so that a refusal such as revision_conflict can still be
      // the reply to the push.
      accept()
      const isTimedEdit = request.action === 'edit' && request.timed
      // Clients wait only for the reply, not for the result, when they delete a timed message.
      if (request.action === 'delete' && request.timed) return
      connection.send('chat.mutation.result', {
        forUserId: userId,
        requestId,
        peerUserId,
        events: [describeChange(change)],
        ...(isTimedEdit && { timedLive: true }),
      })
    })

    // The continuation wins if both places are given. After 1200 missed changes, a client gets
    // pages of 500, 500 and 200, and passes each nextEventId on as the next continuation.
    const replayFields = {
      sessionId: uuid,
      afterEventId: optional(readTimeId),
      continuation: optional(readTimeId),
    }

    socket.on('chat.mutations.request', ({ userId, connection, read, accept }) => {
      const { sessionId, peerUserId, includeHistoryHead, ...place } = read(
        fields({ ...replayFields, peerUserId: text, includeHistoryHead: optional(oneOf(true)) }),
      )
      const conversation = conversationBetween(state, userId, peerUserId)
      // If there is no such message, historyHead is null. If the client did not ask for it, the
      // field is left out.
      const head = ordinaryMessagesFor(conversation, userId).at(-1)
      accept()
      connection.send('chat.mutations.response', {
        sessionId,
        forUserId: userId,
        peerUserId,
        ...pageOf(conversation.changes, place),
        ...(includeHistoryHead && { historyHead: head ? { messageId: head.id } : null }),
      })
    })

    socket.on('chat.conversation.changes.request', ({ userId, connection, read, accept }) => {
      const { sessionId, ...place } = read(fields(replayFields))
      accept()
      connection.send('chat.conversation.changes.response', {
        sessionId,
        forUserId: userId,
        ...pageOf(conversationChangesIn(state).get(userId) ?? [], place),
      })
    })
  },
}
