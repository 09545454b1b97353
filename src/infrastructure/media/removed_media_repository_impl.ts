import { map, type Observable } from 'rxjs'
import type { SecureTimeService } from '@/application/device/secure_time_service'
import type { Guard } from '@/core/errors/guard'
import { integer, list, object, orNull, parseJson, text } from '@/core/json/json_reader'
import { messageStatusFromValue } from '@/domain/chat/messages/message_status'
import { messageTypeFromValue } from '@/domain/chat/messages/message_type'
import { parseReceivedPayload, payloadToJsonText, plainPayload } from '@/domain/chat/messages/payload_message'
import { createPrivateMessage, type PrivateMessage } from '@/domain/chat/messages/private_message'
import { fileTypeFromValue, fileTypeValue } from '@/domain/media/file_type'
import {
  type RemovedFile,
  type RemovedMedia,
  RemovedMediaRepository,
} from '@/domain/media/removed_media_repository'
import type { PrivateMessageReader } from '@/infrastructure/chat/messages/private_message_reader'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { PrivateMessageRow } from '@/infrastructure/database/tables/private_messages'

export class RemovedMediaRepositoryImpl extends RemovedMediaRepository {
  constructor(
    private readonly database: AppDatabase,
    private readonly reader: PrivateMessageReader,
    private readonly time: SecureTimeService,
    private readonly guard: Guard,
  ) {
    super()
  }

  watchAccounts(): Observable<string[]> {
    // `total_changes()` makes each result a new one. `watch` would not emit the same accounts again.
    const read = () =>
      this.database.all<{ account_id: string }>(
        'SELECT DISTINCT account_id,total_changes() FROM chat_media_cleanup',
      )
    return this.database
      .watch(['chat_media_cleanup'], read)
      .pipe(map((rows) => rows.map(({ account_id }) => account_id)))
  }

  getRemoved(accountId: string, afterLocalId: number): Promise<RemovedMedia[]> {
    return this.run('getRemoved', async () => {
      const rows = await this.database.all<{ local_id: number; body: string }>(
        `SELECT local_id,body FROM chat_media_cleanup WHERE account_id=? AND local_id>?
         ORDER BY local_id LIMIT 100`,
        [accountId, afterLocalId],
      )
      const removed: RemovedMedia[] = []
      for (const { local_id: localId, body } of rows) {
        try {
          const message = parseJson(body, readMessage(accountId))
          removed.push({ localId, message, files: filesIn(message) })
        } catch (error) {
          // The files of a damaged entry can never be found. It is removed, so that it does not prevent the deletion of
          // other files.
          this.guard.capture(error, 'RemovedMediaRepository.damaged')
          await this.forget(accountId, localId)
        }
      }
      return removed
    })
  }

  async rememberFiles({ localId, message }: RemovedMedia, files: readonly RemovedFile[]): Promise<void> {
    const cleanupPaths = files.map(({ type, name }) => ({ type: fileTypeValue(type), name }))
    const value = payloadToJsonText(plainPayload(JSON.stringify({ cleanupPaths })))
    await this.run('rememberFiles', () =>
      this.database.run(
        `UPDATE chat_media_cleanup SET body=json_set(body,'$.value',?) WHERE account_id=? AND local_id=?`,
        [value, message.userAccountId, localId],
      ),
    )
  }

  async acknowledge({ localId, message }: RemovedMedia): Promise<void> {
    await this.run('acknowledge', () => this.forget(message.userAccountId, localId))
  }

  getSenders(): Promise<Map<string, boolean>> {
    return this.run('getSenders', async () => {
      const signedIn = 'SELECT user_id FROM user_accounts'
      const senders = await this.database.all<{ id: string; isKnown: number }>(
        `SELECT id, MIN(isKnown) AS isKnown FROM (
           SELECT sender_id AS id, user_account_id IN (${signedIn}) AS isKnown FROM private_messages WHERE type<>0
           UNION ALL ${signedIn.replace('user_id', 'user_id, 0')} UNION ALL SELECT user_account_id, 0 FROM user_settings
         ) GROUP BY id`,
      )
      return new Map(senders.map(({ id, isKnown }) => [id, isKnown === 1]))
    })
  }

  getReferences(senderId: string, afterLocalId: number): Promise<PrivateMessage[]> {
    return this.run('getReferences', async () => {
      const rows = await this.database.all<PrivateMessageRow>(
        `SELECT * FROM private_messages WHERE user_account_id IN (SELECT user_id FROM user_accounts)
           AND sender_id=? AND type<>0 AND id>? AND (expires_at IS NULL OR expires_at>?) ORDER BY id LIMIT 100`,
        [senderId, afterLocalId, this.time.now()],
      )
      return rows.map((row) => this.reader.read(row))
    })
  }

  private async forget(accountId: string, localId: number): Promise<void> {
    await this.database.run('DELETE FROM chat_media_cleanup WHERE account_id=? AND local_id=?', [
      accountId,
      localId,
    ])
  }

  private run<T>(operation: string, action: () => Promise<T>): Promise<T> {
    return this.guard.observe(action, `RemovedMediaRepository.${operation}`)
  }
}

const readMessage = (userAccountId: string) =>
  object<PrivateMessage>((field) =>
    createPrivateMessage({
      id: field('id', integer),
      userAccountId,
      messageId: field('messageId', text, null),
      senderId: field('sender', text),
      receiverId: field('receiver', text),
      type: messageTypeFromValue(field('type', integer)),
      payload: parseReceivedPayload(field('value', text)),
      sentAt: field('sentAt', integer),
      status: messageStatusFromValue(field('status', integer)),
      seenAt: field('seenAt', integer, null),
      expiresAt: field('expiresAt', integer, null),
    }),
  )

const readFiles = object((field) =>
  field(
    'cleanupPaths',
    list(
      object<RemovedFile>((file) => ({
        type: fileTypeFromValue(file('type', integer)),
        name: file('name', text),
      })),
    ),
  ),
)

function filesIn({ payload }: PrivateMessage): RemovedFile[] | null {
  return payload.encryptionType === 'none' ? parseJson(payload.content, orNull(readFiles)) : null
}
