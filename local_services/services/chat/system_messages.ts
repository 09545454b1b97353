/*
 * Keeps a list of system messages for each user and serves it in pages. `tellUser` turns news into
 * a message, puts it into the list by its date, and then announces it over the socket and as a
 * push message under the same event id. The routes read that list through `systemMessagesOf` and
 * mark single messages as read. The list has to stay sorted from newest to oldest, because both
 * the insertion and the paging depend on it.
 */
import { randomUUID } from 'node:crypto'
import { fields, optional, text } from '../../frame/fields.ts'
import { Refusal } from '../../frame/refusal.ts'
import { type Frame, readQuery, type Service } from '../../frame/service.ts'
import { athlete, coach } from '../../people/first_people.ts'
import { type Happening, push } from '../push.ts'

interface Wording {
  title: string
  body: string
}

export interface Translations {
  fa: Wording
  en: Wording
}

/** A message to a user in both languages. It comes from the operators if it has no `senderId`. */
interface News extends Partial<Omit<Happening, 'eventId'>> {
  translations: Translations
  /** In milliseconds since the epoch; now, if absent. */
  sentAt?: number
}

/**
 * Only `readAt` changes after creation; it is null while the message is unread.
 */
interface SystemMessage {
  readonly eventId: string
  readonly eventType: string
  readonly schemaVersion: '2'
  readonly createdAt: string
  readAt: string | null
  readonly notification: { translations: Translations; defaultLanguage: 'fa' }
  readonly navigation: { type: Happening['navigationType']; targetId?: string }
  readonly sender: { id: string }
  readonly metadata: NonNullable<Happening['place']> | Record<string, never>
}

const pageSize = 20

const day = 86_400_000

/**
 * Fills in what the news leaves out. The limit for `readAt` is strict: a message from exactly
 * seven days ago is still unread, while one from 80 days ago counts as read one day after its
 * date, 79 days ago.
 */
const toMessage = (now: number, { sentAt = now, ...news }: News): SystemMessage => ({
  eventId: randomUUID(),
  eventType: news.eventType ?? 'SystemMessageReceived',
  schemaVersion: '2',
  createdAt: new Date(sentAt).toISOString(),
  // A message that is dated more than a week ago counts as read.
  readAt: sentAt < now - 7 * day ? new Date(sentAt + day).toISOString() : null,
  notification: { translations: news.translations, defaultLanguage: 'fa' },
  navigation: { type: news.navigationType ?? 'SystemMessages', targetId: news.targetId },
  sender: { id: news.senderId ?? 'system' },
  metadata: news.place ?? {},
})

const welcome: Translations = {
  fa: {
    title: 'به تاورا خوش آمدید',
    body: 'برنامه‌ها، تمرین‌ها و گفت‌وگوهای شما این‌جا کنار هم هستند. پیام‌های شما رمزگذاری می‌شوند؛ کلید آن‌ها را با یک رمز پشتیبان نگه دارید تا روی گوشی بعدی هم آن‌ها را بخوانید.',
  },
  en: {
    title: 'Welcome to Tavora',
    body: 'Your programs, your training and your chats are all here. Your messages are encrypted: back their key up with a password, so that you can read them on your next phone too.',
  },
}

/** Returns the system messages of a user, newest first. */
function systemMessagesOf({ state, now }: Pick<Frame, 'state' | 'now'>, userId: string): SystemMessage[] {
  // Only the two people listed below are given the welcome message, dated so far back that it
  // counts as read. Other users start with an empty list.
  const welcomed = { translations: welcome, sentAt: now() - 80 * day }
  const all = state.table<SystemMessage[]>(
    'system_messages',
    [coach, athlete].map(({ id }) => [id, [toMessage(now(), welcomed)]]),
  )
  const own = all.get(userId) ?? []
  // Puts a newly made list into the table. Otherwise the first message that `tellUser` adds for a
  // user without an entry would be lost.
  all.set(userId, own)
  return own
}

/** Sends a user a system message: at once to connected devices, and as a push message to all registered ones. */
export function tellUser(frame: Frame, userId: string, news: News) {
  const message = toMessage(frame.now(), news)
  const own = systemMessagesOf(frame, userId)
  // ISO strings in UTC sort like the times they stand for. With messages from 10:00 and 08:00, one
  // from 09:00 gets index 1. At equal times the new one goes first; if it is older than all
  // others, or the list is empty, the result is -1 and it goes to the end.
  const place = own.findIndex(({ createdAt }) => createdAt <= message.createdAt)
  own.splice(place === -1 ? own.length : place, 0, message)
  frame.socket.send(userId, 'system.message.created', { ...message })
  // Takes out what is not meant for the push message; the rest may replace the defaults below.
  // `eventId` comes last, so it is always that of the stored message.
  const { translations, sentAt, ...happening } = news
  push(frame, userId, {
    category: 'SystemMessage',
    eventType: message.eventType,
    navigationType: 'SystemMessages',
    wording: 'system_',
    ...happening,
    eventId: message.eventId,
  })
}

/** The messages that users get from the operators and the services, newest first. */
export const systemMessages: Service = {
  path: '/chat/api',
  start(http, frame) {
    const { socket, signedIn, now } = frame
    http.get('/system-messages', signedIn, (c) => {
      const { cursor } = readQuery(c, fields({ cursor: optional(text) }))
      const all = systemMessagesOf(frame, c.var.session.userId)
      // The cursor is the id of the last message on the previous page, so messages that arrive in
      // the meantime don't shift the next page. An unknown cursor gives -1 + 1 = 0, the first
      // page.
      const start = cursor === undefined ? 0 : all.findIndex(({ eventId }) => eventId === cursor) + 1
      const items = all.slice(start, start + pageSize)
      // With 45 messages, the pages hold 20, 20 and 5, and the last one has null as its
      // `nextCursor`.
      const hasMore = start + items.length < all.length
      return c.json({ items, nextCursor: hasMore ? items.at(-1)?.eventId : null })
    })

    http.put('/system-messages/:eventId/read', signedIn, (c) => {
      const { userId } = c.var.session
      const messageId = c.req.param('eventId')
      // Searches only the user's own list, so the id of somebody else's message is not found
      // either.
      const message = systemMessagesOf(frame, userId).find(({ eventId }) => eventId === messageId)
      if (!message) throw new Refusal('errors.not_found', 404)
      // Keeps the time of the first reading if the request is repeated; the event is sent again
      // all the same.
      message.readAt ??= new Date(now()).toISOString()
      socket.send(userId, 'system.message.read', { messageId })
      return c.body(null, 204)
    })
  },
}
