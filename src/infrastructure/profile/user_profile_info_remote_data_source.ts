import { enveloped } from '@/core/json/json_reader'
import type { AppHttpClient } from '@/core/network/app_http_client'
import { changesBetween, type UserProfileInfo } from '@/domain/profile/user_profile_info'
import type { OpenChanges } from '@/infrastructure/http/open_changes'
import { securityService } from '@/infrastructure/http/service_addresses'
import { readUserProfileInfo } from './user_profile_info_dto'
import { type UserProfileInfoRequestDto, userProfileInfoRequestToJson } from './user_profile_info_request_dto'

/** The personal details of the account's user. */
export class UserProfileInfoRemoteDataSource {
  constructor(
    private readonly http: AppHttpClient,
    private readonly changes: OpenChanges,
  ) {}

  /** Empty details for a user who has never saved any. */
  async getCurrent(): Promise<UserProfileInfo> {
    const response = await this.http.get(securityService`UserProfile`)
    return response.data === null
      ? readUserProfileInfo({})
      : response.read(enveloped(readUserProfileInfo, 'data'))
  }

  async save(request: UserProfileInfoRequestDto): Promise<UserProfileInfo> {
    const { revision, ...edit } = request
    return this.changes.settle({
      name: 'personal-details',
      wanted: userProfileInfoRequestToJson(request),
      send: async () => {
        const response = await this.http.put(securityService`UserProfile`, {
          ifUnanswered: 'leaveOpen',
          body: userProfileInfoRequestToJson(request),
        })
        return response.read(readUserProfileInfo)
      },
      find: async () => {
        const info = await this.getCurrent()
        return info.revision !== revision && changesBetween(info, edit).length === 0 ? { answer: info } : null
      },
    })
  }
}
