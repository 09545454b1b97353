import { integer, object, orNull, parseJson } from '@/core/json/json_reader'
import type { UserSetting } from '@/domain/settings/user_setting'

const readVersions = object((field) => ({
  remoteKeyVersion: field('remoteKeyVersion', integer),
  localKeyVersion: field('localKeyVersion', integer),
}))

/** Whether the user still has to recover the account's new key on this device. False if the setting is damaged. */
export function isPendingRecovery(setting: UserSetting | null): boolean {
  return setting !== null && parseJson(setting.value, orNull(readVersions)) !== null
}
