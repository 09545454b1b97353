import type { NewRow, Row, Table } from '@/platform/database/table'

/**
 * Key-value pairs of an account: the user's settings, and small internal records such as the state of a
 * synchronisation.
 */
export interface UserSettings {
  user_account_id: string
  setting_key: string
  value: string
}

export type UserSettingRow = Row<UserSettings>
export type NewUserSetting = NewRow<UserSettings>

export const userSettings: Table<UserSettings> = {
  create: [
    `CREATE TABLE IF NOT EXISTS "user_settings" (
      "user_account_id" TEXT NOT NULL,
      "setting_key" TEXT NOT NULL,
      "value" TEXT NOT NULL,
      PRIMARY KEY ("user_account_id", "setting_key")
    )`,
  ],
  limits: {
    user_account_id: [1, 255],
    setting_key: [1, 255],
    value: [1, Number.POSITIVE_INFINITY],
  },
}
