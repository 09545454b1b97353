/*
 * Looks up messages by the keys that the sending client gave them and answers which ones the
 * service knows. It reads the index of sent messages first and then the conversation, for the time
 * when each message was seen. It changes no message, so a client can ask again.
 */
import { fields, list, nullable, text, uuid, whole } from '../../frame/fields.ts'
import type { Service } from '../../frame/service.ts'
import { conversationBetween, findMessage } from './conversations.ts'
import { sentMessagesIn } from './sending.ts'
import { readTimeId, timeOf } from './time_id.ts'

const position = nullable(fields({ messageId: readTimeId, sendDateTime: whole }))

/** Tells a client which of its messages have arrived, for those whose acknowledgement it never got. */
export const pendingStatus: Service = {
  path: '/chat/api',
  start(_http, { state, socket }) {
    socket.on('sync.pending.messages.request', ({ userId, connection, read, accept }) => {
      const { sessionId, receiverUserId, clientKeyNamespace, clientKeys } = read(
        fields({
          sessionId: text,
          receiverUserId: text,
          clientKeys: list(whole, 1000),
          // The messages around the missing ones. They are not needed here, because messages are found by their keys.
          messages: list(fields({ start: position, end: position }), 30),
          clientKeyNamespace: uuid,
        }),
      )
      const conversation = conversationBetween(state, userId, receiverUserId)
      const found = clientKeys.flatMap((key) => {
        // The lookup key starts with the asking user's id, which keeps the search within that
        // user's own messages.
        const sent = sentMessagesIn(state).get(`${userId}/${clientKeyNamespace}:${key}`)
        if (sent?.receiverId !== receiverUserId) return []
        // A message that is no longer in the conversation still counts as arrived, with null for
        // the time when it was seen.
        const seenDateTime = findMessage(conversation, sent.messageId)?.seenAt ?? null
        const { messageId } = sent
        return [{ clientKey: String(key), messageId, sendDateTime: timeOf(messageId), seenDateTime }]
      })
      // The found keys are text, but `clientKeys` holds numbers. For keys 7 and 8 with only 7
      // known, `missingKeys` is [8].
      const foundKeys = new Set(found.map(({ clientKey }) => Number(clientKey)))
      accept()
      connection.send('sync.pending.messages.response', {
        recoveryVersion: 2,
        success: true,
        sessionId,
        forUserId: userId,
        receiverUserId,
        clientKeyNamespace,
        clientKeys,
        messages: found,
        complete: true,
        missingKeys: clientKeys.filter((key) => !foundKeys.has(key)),
        nextRequest: null,
      })
    })
  },
}
