/*
 * Keeps one value per account and key in `user_settings`. Objects are turned into JSON and take
 * the same path as plain texts, so both share one set of keys. On the way back, `readRecord`
 * checks the JSON with the caller's reader.
 */
import { type JsonReader, orNull, parseJson } from '@/core/json/json_reader'
import type { AppDatabase } from '@/infrastructure/database/app_database'

/** Stores small records of an account among its settings: texts and JSON objects. */
export class AccountRecords {
  constructor(private readonly database: AppDatabase) {}

  async getText(accountId: string, key: string): Promise<string | null> {
    const row = await this.database.first<{ value: string }>(
      'SELECT value FROM user_settings WHERE user_account_id=? AND setting_key=?',
      [accountId, key],
    )
    return row?.value ?? null
  }

  /** Also returns null for a damaged record, because callers can go on without it. */
  async get<T>(accountId: string, key: string, read: JsonReader<T>): Promise<T | null> {
    return readRecord(await this.getText(accountId, key), read)
  }

  async putText(accountId: string, key: string, value: string): Promise<void> {
    await this.database.upsert('user_settings', { user_account_id: accountId, setting_key: key, value })
  }

  async put(accountId: string, key: string, value: object): Promise<void> {
    await this.putText(accountId, key, JSON.stringify(value))
  }

  async delete(accountId: string, ...keys: string[]): Promise<void> {
    // Two keys give `IN (?,?)`: `join()` separates the placeholders with commas, and the keys
    // themselves are bound after the account's id, in the same order.
    await this.database.run(
      `DELETE FROM user_settings WHERE user_account_id=? AND setting_key IN (${keys.map(() => '?').join()})`,
      [accountId, ...keys],
    )
  }
}

/**
 * Null means either no record or an unreadable one; callers cannot tell which.
 */
export function readRecord<T>(json: string | null, read: JsonReader<T>): T | null {
  return json === null ? null : parseJson(json, orNull(read))
}
