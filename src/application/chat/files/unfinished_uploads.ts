import { valueOr } from '@/core/errors/result'
import { unfinishedUploadKeyPrefix } from '@/domain/settings/user_setting_keys'
import type { UserSettingRepository } from '@/domain/settings/user_setting_repository'

export interface UnfinishedUpload {
  readonly accountId: string
  /** The message's local id. */
  readonly messageId: number
}

/**
 * Remembers unfinished uploads, so that the next start can continue them. Preparing a picture or video can take more
 * memory than the phone has and crash the application. So each preparation is noted before it begins, and counted.
 */
export class UnfinishedUploads {
  constructor(
    private readonly settings: Pick<UserSettingRepository, 'upsert' | 'delete' | 'getByKeyPrefix'>,
  ) {}

  /** Returns all unfinished uploads. `endings`: how often the application has ended while preparing the file. */
  async getAll(): Promise<(UnfinishedUpload & { readonly endings: number })[]> {
    const settings = valueOr(await this.settings.getByKeyPrefix(unfinishedUploadKeyPrefix), [])
    return settings.map(({ accountId, key, value }) => {
      const messageId = Number(key.slice(unfinishedUploadKeyPrefix.length))
      return { accountId, messageId, endings: Number(value) || 0 }
    })
  }

  async beginPreparing(upload: UnfinishedUpload): Promise<void> {
    const known = (await this.getAll()).find(({ messageId }) => messageId === upload.messageId)
    await this.save(upload, (known?.endings ?? 0) + 1)
  }

  /** Resets the count: the preparation has ended, with or without success, and the application is still running. */
  endPreparing(upload: UnfinishedUpload): Promise<void> {
    return this.save(upload, 0)
  }

  async delete({ accountId, messageId }: UnfinishedUpload): Promise<void> {
    await this.settings.delete({ accountId, key: `${unfinishedUploadKeyPrefix}${messageId}` })
  }

  private async save({ accountId, messageId }: UnfinishedUpload, endings: number): Promise<void> {
    const key = `${unfinishedUploadKeyPrefix}${messageId}`
    await this.settings.upsert({ accountId, key, value: String(endings) })
  }
}
