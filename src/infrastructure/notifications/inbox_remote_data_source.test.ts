import { it } from 'vitest'
import { type ClientCase, fakeService } from '@/infrastructure/http/test/fake_service'
import { InboxRemoteDataSource } from './inbox_remote_data_source'

const { http, check } = fakeService()
const inbox = new InboxRemoteDataSource(http)
const message = { eventId: 'e1', createdAt: '2026-03-21T08:00:00Z', readAt: null }
const announcement = { id: 'a1', publishedAt: '2026-03-20T08:00:00Z' }

it.each<ClientCase>([
  {
    call: () => inbox.list('system', null),
    request: 'GET /chat/api/system-messages',
    answer: { items: [message, { ...message, readAt: '2026-03-22' }, { createdAt: '' }], nextCursor: 'c1' },
    result: {
      items: [false, true].map((isRead) => ({
        id: 'e1',
        kind: 'system',
        sentAt: message.createdAt,
        isRead,
        message: isRead ? { ...message, readAt: '2026-03-22' } : message,
      })),
      next: 'c1',
    },
  },
  {
    call: () => inbox.list('announcement', 'c1'),
    request: 'GET /notification/api/notifications/announcements?paged=true&cursor=c1',
    answer: { items: [announcement], nextCursor: null },
    result: {
      items: [
        {
          id: 'a1',
          kind: 'announcement',
          sentAt: announcement.publishedAt,
          isRead: true,
          message: announcement,
        },
      ],
      next: null,
    },
  },
  {
    call: () => inbox.markRead('e/1'),
    request: 'PUT /chat/api/system-messages/e%2F1/read',
    status: 204,
  },
])('$request', check)
