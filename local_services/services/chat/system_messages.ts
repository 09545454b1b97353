import { randomUUID } from 'node:crypto'
import { fields, optional, text } from '../../frame/fields.ts'
import { Refusal } from '../../frame/refusal.ts'
import { type Frame, readQuery, type Service } from '../../frame/service.ts'
import { push } from '../push.ts'

interface Wording {
  title: string
  body: string
}

export interface Translations {
  fa: Wording
  en: Wording
}

/** What the operators tell one user, in both languages. */
interface SystemMessage {
  readonly eventId: string
  readonly eventType: 'SystemMessageReceived'
  readonly schemaVersion: '2'
  readonly createdAt: string
  readAt: string | null
  readonly notification: { translations: Translations; defaultLanguage: 'fa' }
  readonly navigation: { type: 'SystemMessages' }
}

const pageSize = 20

const systemMessagesIn = (state: Frame['state']) => state.table<SystemMessage[]>('system_messages')

/** Tells a user something; connected devices hear of it at once. */
export function tellUser(frame: Frame, userId: string, translations: Translations) {
  const { state, socket, now } = frame
  const message: SystemMessage = {
    eventId: randomUUID(),
    eventType: 'SystemMessageReceived',
    schemaVersion: '2',
    createdAt: new Date(now()).toISOString(),
    readAt: null,
    notification: { translations, defaultLanguage: 'fa' },
    navigation: { type: 'SystemMessages' },
  }
  systemMessagesIn(state).set(userId, [message, ...(systemMessagesIn(state).get(userId) ?? [])])
  socket.send(userId, 'system.message.created', { ...message })
  push(frame, userId, {
    category: 'SystemMessage',
    eventType: message.eventType,
    eventId: message.eventId,
    navigationType: 'SystemMessages',
    wording: 'system_',
  })
}

/** The operators' messages to a user, newest first. */
export const systemMessages: Service = {
  path: '/chat/api',
  start(http, { state, socket, signedIn, now }) {
    const messagesOf = (userId: string) => systemMessagesIn(state).get(userId) ?? []

    http.get('/system-messages', signedIn, (c) => {
      const { cursor } = readQuery(c, fields({ cursor: optional(text) }))
      const all = messagesOf(c.var.session.userId)
      const start = cursor === undefined ? 0 : all.findIndex(({ eventId }) => eventId === cursor) + 1
      const items = all.slice(start, start + pageSize)
      const hasMore = start + items.length < all.length
      return c.json({ items, nextCursor: hasMore ? items.at(-1)?.eventId : null })
    })

    http.put('/system-messages/:eventId/read', signedIn, (c) => {
      const { userId } = c.var.session
      const messageId = c.req.param('eventId')
      const message = messagesOf(userId).find(({ eventId }) => eventId === messageId)
      if (!message) throw new Refusal('errors.not_found', 404)
      message.readAt ??= new Date(now()).toISOString()
      socket.send(userId, 'system.message.read', { messageId })
      return c.body(null, 204)
    })
  },
}
