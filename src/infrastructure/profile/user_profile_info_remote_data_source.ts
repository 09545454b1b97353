import { enveloped } from '@/core/json/json_reader'
import type { AppHttpClient } from '@/core/network/app_http_client'
import type { UserProfileInfo } from '@/domain/profile/user_profile_info'
import type { OpenChanges } from '@/infrastructure/http/open_changes'
import { securityService } from '@/infrastructure/http/service_addresses'
import { equalValues } from '@/platform/state_holders/equal_values'
import { readUserProfileInfo } from './user_profile_info_dto'
import { type UserProfileInfoRequestDto, userProfileInfoRequestToJson } from './user_profile_info_request_dto'

/** Reads and saves the personal details of the account's user. */
export class UserProfileInfoRemoteDataSource {
  constructor(
    private readonly http: AppHttpClient,
    private readonly changes: OpenChanges,
  ) {}

  /** Returns empty details if the user has never saved any. */
  async getCurrent(): Promise<UserProfileInfo> {
    const response = await this.http.get(securityService`UserProfile`)
    return response.data === null
      ? readUserProfileInfo({})
      : response.read(enveloped(readUserProfileInfo, 'data'))
  }

  async save(request: UserProfileInfoRequestDto): Promise<UserProfileInfo> {
    const put = async (revision: number) => {
      const response = await this.http.put(securityService`UserProfile`, {
        ifUnanswered: 'leaveOpen',
        body: userProfileInfoRequestToJson({ ...request, revision }),
      })
      return response.read(readUserProfileInfo)
    }
    return this.changes.makeOnce({
      name: 'personal-details',
      wanted: userProfileInfoRequestToJson(request),
      isPersonal: true,
      send: () => put(request.revision),
      find: async ({ revision, ...sent }) => {
        const info = await this.getCurrent()
        const { revision: present, ...saved } = userProfileInfoRequestToJson(info)
        return present !== revision && equalValues(saved, sent) ? { answer: info } : null
      },
      correct: (info) => put(info.revision),
    })
  }
}
