/*
 * Serves the announcements to signed-in users, one page at a time. The table starts with the texts
 * in `first`, whose ages in days become publication times counted back from the clock at start.
 * The handler does not sort: pages follow the table's insertion order, so `first` has to list the
 * newest entry first.
 */
import { fields, oneOf, optional, text } from '../frame/fields.ts'
import { Refusal } from '../frame/refusal.ts'
import { readQuery, type Service } from '../frame/service.ts'
import type { Translations } from './chat/system_messages.ts'

interface Announcement {
  id: string
  publishedAt: string
  notification: { translations: Translations; defaultLanguage: 'fa' }
}

const pageSize = 20

const first: [daysAgo: number, Translations][] = [
  [
    3,
    {
      fa: {
        title: 'اندازه‌ها با عکس',
        body: 'از این هفته می‌توانید کنار اندازه‌های بدن عکس هم بگذارید و پیشرفت خود را با مربی ببینید.',
      },
      en: {
        title: 'Measurements with photos',
        body: 'From this week on you can add photos to your body measurements, and follow your progress together with your coach.',
      },
    },
  ],
  [
    17,
    {
      fa: {
        title: 'پشتیبانی در روزهای تعطیل',
        body: 'همکاران پشتیبانی در تعطیلات هم از ساعت ۹ تا ۱۸ پاسخگوی شما هستند.',
      },
      en: { title: 'Support on holidays', body: 'Our support answers from 9 to 18 on holidays too.' },
    },
  ],
  [
    45,
    {
      fa: { title: 'کد تخفیف سلام', body: 'با کد SALAM یک‌پنجم هزینه عضویت بعدی خود را نپردازید.' },
      en: { title: 'A fifth off', body: 'With the code SALAM your next membership costs a fifth less.' },
    },
  ],
]

/** Announcements of the operators to all users, newest first. */
export const announcements: Service = {
  path: '/notification/api/notifications',
  start(http, { state, signedIn, now }) {
    const all = state.table<Announcement>(
      'announcements',
      first.map(([daysAgo, translations], index) => {
        const id = `7b2e0000-0000-4000-8000-00000000000${index + 1}`
        const publishedAt = new Date(now() - daysAgo * 86_400_000).toISOString()
        return [id, { id, publishedAt, notification: { translations, defaultLanguage: 'fa' } }]
      }),
    )

    http.get('/announcements', signedIn, (c) => {
      const { cursor } = readQuery(c, fields({ paged: oneOf('true'), cursor: optional(text) }))
      // An unknown cursor has to be refused here, because `indexOf` would give -1 for it and the
      // client would get the first page again.
      if (cursor !== undefined && !all.has(cursor)) throw new Refusal('notifications.errors.invalid_cursor')
      const ids = [...all.keys()]
      const start = cursor === undefined ? 0 : ids.indexOf(cursor) + 1
      const items = [...all.values()].slice(start, start + pageSize)
      // The cursor is the id of the last item sent, and null ends the paging. With 45
      // announcements the pages start at 0, 20 and 40; the last has five items, and 40 + 20 is not
      // below 45.
      return c.json({ items, nextCursor: start + pageSize < all.size ? items.at(-1)?.id : null })
    })
  },
}
