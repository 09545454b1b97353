import { integer, object, orNull, parseJson } from '@/core/json/json_reader'
import type { UserSetting } from '@/domain/settings/user_setting'

const readVersions = object((field) => ({
  remoteKeyVersion: field('remoteKeyVersion', integer),
  localKeyVersion: field('localKeyVersion', integer),
}))

/** Whether the setting holds the record of a recovery that is due; a damaged one counts as none. */
export function isPendingRecovery(setting: UserSetting | null): boolean {
  return setting !== null && parseJson(setting.value, orNull(readVersions)) !== null
}
