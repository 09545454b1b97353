import type { UserSetting } from '@/domain/entities/user_setting'

/** Whether the setting holds the record of a recovery that is due; a damaged one counts as none. */
export function isPendingRecovery(setting: UserSetting | null): boolean {
  if (!setting) return false
  try {
    const record: unknown = JSON.parse(setting.value)
    return (
      typeof record === 'object' &&
      record !== null &&
      'remoteKeyVersion' in record &&
      'localKeyVersion' in record &&
      typeof record.remoteKeyVersion === 'number' &&
      typeof record.localKeyVersion === 'number'
    )
  } catch {
    return false
  }
}
