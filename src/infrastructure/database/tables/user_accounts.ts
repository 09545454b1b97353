import type { Row, Table } from '@/platform/database/table'

/** The accounts that are signed in on this device. */
export interface UserAccounts {
  user_id: string
  mobile_number: string
}

export type UserAccountRow = Row<UserAccounts>

export const userAccounts: Table<UserAccounts> = {
  create: [
    `CREATE TABLE IF NOT EXISTS "user_accounts" (
      "user_id" TEXT NOT NULL,
      "mobile_number" TEXT NOT NULL,
      PRIMARY KEY ("user_id")
    )`,
  ],
  limits: { user_id: [36, 36], mobile_number: [5, 32] },
}
