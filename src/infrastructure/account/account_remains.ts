import { deletedAccountPrefix } from '@/application/account/deleted_accounts'
import { profileFolder, profilesFolder, sharedWorkoutFolder, workoutFolder } from '@/domain/media/file_path'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { PrivateFiles } from '@/platform/files/private_files'
import type { Preferences } from '@/platform/preferences/preferences'
import type { SecureStorage } from '@/platform/secure_storage/secure_storage'

/** How many rows are deleted at once. Other queries have to wait meanwhile. */
const rowsAtOnce = 500

/** Deletes everything that is stored for one account. The files of its messages are left to `RemovedMediaCleaner`. */
export class AccountRemains {
  constructor(
    private readonly database: AppDatabase,
    private readonly storage: SecureStorage,
    private readonly preferences: Preferences,
    private readonly files: PrivateFiles,
  ) {}

  /** Keeps data that another account on this device still uses. */
  async delete(accountId: string): Promise<void> {
    const isOwn = (text: string) => ownerOf(text) === accountId
    await this.storage.delete(...(await this.storage.keys('')).filter(isOwn))
    await this.deleteRows(accountId)
    await this.deletePeople()
    await this.deleteTrainingFiles(accountId)
    for (const key of this.preferences.keys()) {
      const isNote = key.startsWith(deletedAccountPrefix)
      if (!isNote && isOwn(`${key} ${this.preferences.getString(key)}`)) await this.preferences.remove(key)
    }
  }

  private async deleteRows(accountId: string): Promise<void> {
    const owned = await this.database.all<{ name: string; owner: string }>(
      `SELECT tables.name, columns.name AS owner FROM sqlite_master tables, pragma_table_info(tables.name) columns
       WHERE tables.type='table' AND columns.name IN ('account_id','user_account_id')`,
    )
    for (const { name, owner } of [...owned, { name: 'user_accounts', owner: 'user_id' }]) {
      const some = `SELECT rowid FROM ${name} WHERE ${owner}=? LIMIT ${rowsAtOnce}`
      const deleteSome = () => this.database.run(`DELETE FROM ${name} WHERE rowid IN (${some})`, [accountId])
      while ((await deleteSome()).changes > 0);
    }
  }

  /** Deletes the profiles, with their photos, of people whom no account on this device knows any more. */
  private async deletePeople(): Promise<void> {
    await this.database.run(
      `DELETE FROM user_profiles WHERE user_id NOT IN (
         SELECT peer_id FROM chats UNION SELECT user_account_id FROM user_settings UNION SELECT user_id FROM user_accounts
       ) AND NOT EXISTS (SELECT 1 FROM workout_local_documents WHERE instr(value,user_id)>0)`,
    )
    for (const userId of await this.files.list(profilesFolder)) {
      const folder = profileFolder(userId)
      const profile = await this.database.first('SELECT 1 FROM user_profiles WHERE user_id=?', [userId])
      if (folder && !profile) await this.files.delete(folder)
    }
  }

  private async deleteTrainingFiles(accountId: string): Promise<void> {
    const own = workoutFolder(accountId)
    if (own) await this.files.delete(own)
    for (const name of await this.files.list(sharedWorkoutFolder)) {
      const [fileId = name] = name.split('.')
      const use = await this.database.first(
        'SELECT 1 FROM workout_local_documents WHERE instr(value,?1)>0 UNION SELECT 1 FROM workout_runs WHERE instr(state,?1)>0',
        [fileId],
      )
      if (use) continue
      await this.files.delete(`${sharedWorkoutFolder}/${name}`)
      await this.database.run('DELETE FROM workout_media_downloads WHERE file_id=?', [fileId])
    }
  }
}

/** Returns the first id in a text. In a key, this is the id of the account to which the key belongs. */
function ownerOf(text: string): string | undefined {
  return /[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}/i.exec(text)?.[0]
}
