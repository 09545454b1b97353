import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { UserAccountRow } from '@/infrastructure/database/tables/user_accounts'

/** The accounts that are signed in on this device. */
export class UserAccountDao {
  constructor(private readonly database: AppDatabase) {}

  async addOrUpdate(userId: string, mobileNumber: string): Promise<void> {
    await this.database.upsert('user_accounts', { user_id: userId, mobile_number: mobileNumber })
  }

  getAll(): Promise<UserAccountRow[]> {
    return this.database.all('SELECT * FROM user_accounts')
  }

  /** Returns how many rows were deleted. */
  async deleteById(userId: string): Promise<number> {
    const { changes } = await this.database.run('DELETE FROM user_accounts WHERE user_id = ?', [userId])
    return changes
  }
}
