import { isTrue, object, text } from '@/core/json/json_reader'
import type {
  ConversationHead,
  MetadataPage,
  MetadataPageRequest,
} from '@/domain/entities/chat/metadata_page'
import type { AppDatabase } from '../../app_database'
import { AccountRecords } from '../account_records'
import { needsSyncKey } from '../history/conversation_sync_dao'

const metadataRunKey = 'chat.metadata.active'
const pageKey = 'chat.metadata.page'
const listCompletedKey = 'chat.list.server_sync_completed'

const readPage = object((field) => ({
  session: field('session', text),
  requestCursor: field('requestCursor', text, null),
  cursor: field('cursor', text, null),
  hasMore: field('hasMore', isTrue),
  /** `fetch`: asked for. `hydrate`: its conversations are being fetched. `hydrated`: they are here. */
  phase: field('phase', text),
}))

type StoredPage = ReturnType<typeof readPage>

/**
 * How far a run through the server's list of conversations has come. A page counts once, in its order, and only while
 * its run is the current one.
 */
export class MetadataPageDao {
  private readonly records: AccountRecords

  constructor(private readonly database: AppDatabase) {
    this.records = new AccountRecords(database)
  }

  /** Marks the page's conversations as changed. False for a page that nobody waits for. */
  acceptMetadataPage(page: MetadataPage): Promise<boolean> {
    const { accountId, sessionId: session, requestCursor, nextCursor: cursor, hasMore } = page
    return this.database.transaction(async () => {
      const last = await this.currentPage(page)
      if (last === undefined || !isNext(last, requestCursor)) return false
      await this.noteConversationHeads(accountId, page.conversations)
      const accepted = { session, requestCursor, cursor, hasMore, phase: 'hydrate' }
      await this.records.put(accountId, pageKey, accepted)
      return true
    })
  }

  /**
   * The conversations of the page are here; the run ends with the last page. Part of the transaction that stores them.
   * False for a page that nobody waits for.
   */
  async completeMetadataPage(request: MetadataPageRequest): Promise<boolean> {
    const { accountId, requestCursor } = request
    const page = await this.currentPage(request)
    if (page?.phase !== 'hydrate' || page.requestCursor !== requestCursor) return false
    await this.records.put(accountId, pageKey, { ...page, phase: 'hydrated' })
    if (!page.hasMore) {
      await this.records.putText(accountId, listCompletedKey, 'true')
      await this.records.delete(accountId, metadataRunKey)
    }
    return true
  }

  /** Of two heads for one peer the later one counts. */
  async noteConversationHeads(accountId: string, heads: readonly ConversationHead[]): Promise<void> {
    const records = heads.map(({ peerId, updatedAt }) => [
      needsSyncKey(peerId),
      JSON.stringify({ updatedAt, needsSync: true }),
    ])
    await this.database.run(
      `INSERT OR REPLACE INTO user_settings(user_account_id,setting_key,value)
       SELECT ?,value->>0,value->>1 FROM json_each(?)`,
      [accountId, JSON.stringify(records)],
    )
  }

  /** The last page of the run: null before its first one, undefined when the run is not the current one. */
  private async currentPage({
    accountId,
    sessionId,
  }: MetadataPageRequest): Promise<StoredPage | null | undefined> {
    if ((await this.records.getText(accountId, metadataRunKey)) !== sessionId) return undefined
    const page = await this.records.get(accountId, pageKey, readPage)
    return page?.session === sessionId ? page : null
  }
}

function isNext(last: StoredPage | null, requestCursor: string | null): boolean {
  if (!last) return requestCursor === null
  if (last.phase === 'fetch') return last.requestCursor === requestCursor
  return last.phase === 'hydrated' && last.hasMore && last.cursor === requestCursor
}
