import { type Page, page } from '@/core/json/page'
import type { AppHttpClient } from '@/core/network/app_http_client'
import type { InboxEntry, InboxKind } from '@/domain/notifications/notification_inbox'
import { chatService, notificationService } from '@/infrastructure/http/service_addresses'
import { readInboxEntry } from './inbox_entry_dto'

/** System messages come from the chat service, announcements from the notification service. */
export class InboxRemoteDataSource {
  constructor(private readonly http: AppHttpClient) {}

  async list(kind: InboxKind, cursor: string | null): Promise<Page<InboxEntry>> {
    const response =
      kind === 'system'
        ? await this.http.get(chatService`system-messages`, { query: { cursor } })
        : await this.http.get(notificationService`announcements`, { query: { paged: true, cursor } })
    return response.read(page(readInboxEntry(kind)))
  }

  async markRead(id: string): Promise<void> {
    await this.http.put(chatService`system-messages/${id}/read`, { ifUnanswered: 'sendAgain' })
  }
}
