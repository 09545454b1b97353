import type { AppHttpClient } from '@/core/network/app_http_client'
import type { UserState } from '@/domain/presence/user_state'
import { chatService } from '@/infrastructure/http/service_addresses'
import { readUserStateResponse } from './user_state_response_dto'

/** Fetches the states of users, for example who is online, who has blocked whom, and the version of each user's key. */
export class UserStateRemoteDataSource {
  constructor(private readonly http: AppHttpClient) {}

  async getStates(userIds: readonly string[]): Promise<UserState[]> {
    const response = await this.http.post(chatService`users/state`, {
      ifUnanswered: 'nothingChanged',
      body: { userIds },
    })
    return response.read(readUserStateResponse)
  }
}
