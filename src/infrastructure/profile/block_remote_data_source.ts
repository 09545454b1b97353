import { FormatException } from '@/core/exceptions/format_exception'
import { boolean, object } from '@/core/json/json_reader'
import type { AppHttpClient } from '@/core/network/app_http_client'
import type { BlockedUserPage } from '@/domain/profile/block_repository'
import { chatService } from '@/infrastructure/http/service_addresses'
import { readBlockedUserPage } from './blocked_user_page_dto'

const readIsBlocked = object((field) => field('isBlocked', boolean))

export class BlockRemoteDataSource {
  constructor(private readonly http: AppHttpClient) {}

  /** Returns whether the user is blocked now; so does `unblockUser`. */
  async blockUser(userId: string): Promise<boolean> {
    return (await this.http.post(chatService`blocks/${userId}`, { ifUnanswered: 'sendAgain' })).read(
      readIsBlocked,
    )
  }

  async unblockUser(userId: string): Promise<boolean> {
    return (await this.http.delete(chatService`blocks/${userId}`, { ifUnanswered: 'sendAgain' })).read(
      readIsBlocked,
    )
  }

  async getBlockedUsers(cursor: string | null = null): Promise<BlockedUserPage> {
    const response = await this.http.get(chatService`blocks`, { query: { cursor } })
    const page = response.read(readBlockedUserPage)
    // Throws if the cursor has not changed, because the same page would be fetched again and again.
    if (cursor !== null && page.nextCursor === cursor) {
      throw new FormatException('Blocked users cursor did not advance')
    }
    return page
  }
}
