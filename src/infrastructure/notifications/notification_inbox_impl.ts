import type { Observable } from 'rxjs'
import type { AuthStateManager } from '@/application/account/auth_state_manager'
import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import type { Result } from '@/core/errors/result'
import { type JsonRecord, orNull, parseJson } from '@/core/json/json_reader'
import {
  type InboxEntry,
  type InboxKind,
  type InboxPage,
  type InboxPlace,
  NotificationInbox,
} from '@/domain/notifications/notification_inbox'
import type { SystemNotifications } from '@/domain/notifications/system_notifications'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { NotificationEntryRow } from '@/infrastructure/database/tables/notification_entries'
import { whileCurrent } from '@/platform/promises/while_current'
import { readInboxEntry } from './inbox_entry_dto'
import type { InboxRemoteDataSource } from './inbox_remote_data_source'

const sentAt = `COALESCE(json_extract(payload,'$.createdAt'),json_extract(payload,'$.publishedAt'),'')`

export class NotificationInboxImpl extends NotificationInbox {
  constructor(
    private readonly database: AppDatabase,
    private readonly remote: Pick<InboxRemoteDataSource, 'list' | 'markRead'>,
    private readonly accounts: Pick<AuthStateManager, 'captureSession'>,
    private readonly system: Pick<SystemNotifications, 'closeEvent'>,
    private readonly guard: Guard,
  ) {
    super()
  }

  watch(kind: InboxKind): Observable<InboxEntry[]> {
    const accountId = AccountContext.currentId
    return this.database.watch(['notification_entries'], async () => {
      const rows = await this.database.all<NotificationEntryRow>(
        `SELECT * FROM notification_entries WHERE account_id=? AND kind=? ORDER BY ${sentAt} DESC, id`,
        [accountId, kind],
      )
      return rows.flatMap(({ payload, is_read }) => {
        const entry = parseJson(payload, orNull(readInboxEntry(kind)))
        return entry ? [{ ...entry, isRead: is_read === 1 }] : []
      })
    })
  }

  watchUnread(): Observable<number> {
    const accountId = AccountContext.currentId
    return this.database.watch(['notification_entries'], async () => {
      const unread = await this.database.first<{ count: number }>(
        `SELECT COUNT(*) AS count FROM notification_entries WHERE account_id=? AND kind='system' AND is_read=0`,
        [accountId],
      )
      return unread?.count ?? 0
    })
  }

  fetch(kind: InboxKind, after: InboxPlace | null = null): Promise<Result<InboxPage>> {
    return this.run('fetch', async (accountId) => {
      const still = whileCurrent(this.accounts.captureSession(accountId) ?? (() => false))
      const newest = await this.newestRow()
      const { items, next: cursor } = await still(this.remote.list(kind, after?.cursor ?? null))
      const last = items.at(-1)
      const next = cursor !== null && last ? { cursor, sentAt: last.sentAt } : null
      await this.database.transaction(async () => {
        for (const entry of items) await this.store(accountId, entry)
        // Deletes entries that the service no longer lists in this page's time range. Keeps entries that arrived
        // meanwhile, and those sent at the same time as the page's last one: they may be on the next page.
        await this.database.run(
          `DELETE FROM notification_entries WHERE account_id=? AND kind=? AND rowid<=?
           AND id NOT IN (SELECT value FROM json_each(?)) AND (? IS NULL OR ${sentAt}>?) AND (? IS NULL OR ${sentAt}<?)`,
          [
            accountId,
            kind,
            newest,
            JSON.stringify(items.map(({ id }) => id)),
            next?.sentAt ?? null,
            next?.sentAt ?? null,
            after?.sentAt ?? null,
            after?.sentAt ?? null,
          ],
        )
      })
      return { items, next }
    })
  }

  markRead(id: string): Promise<Result<void>> {
    return this.run('markRead', async () => {
      await this.remote.markRead(id)
      await this.receiveRead(id)
    })
  }

  async receive(message: JsonRecord): Promise<void> {
    await this.store(AccountContext.currentId, readInboxEntry('system')(message))
  }

  async receiveRead(id: string): Promise<void> {
    const accountId = AccountContext.currentId
    await this.database.update('notification_entries', { account_id: accountId, id }, { is_read: true })
    await this.system.closeEvent(accountId, id)
  }

  /** An entry that was read stays read, because the service's copy may be older. */
  private async store(accountId: string, { id, kind, message, isRead }: InboxEntry): Promise<void> {
    await this.database.run(
      `INSERT INTO notification_entries(account_id,id,kind,payload,is_read) VALUES(?,?,?,?,?)
       ON CONFLICT(account_id,id) DO UPDATE SET
       payload=excluded.payload, is_read=MAX(notification_entries.is_read,excluded.is_read)`,
      [accountId, id, kind, JSON.stringify(message), Number(isRead)],
    )
  }

  private async newestRow(): Promise<number> {
    const row = await this.database.first<{ newest: number | null }>(
      'SELECT MAX(rowid) AS newest FROM notification_entries',
    )
    return row?.newest ?? 0
  }

  private run<T>(operation: string, action: (accountId: string) => Promise<T>): Promise<Result<T>> {
    return this.guard.runAsync(() => action(AccountContext.currentId), {
      context: `NotificationInbox.${operation}`,
    })
  }
}
