import { AccountContext } from '@/core/context/account_context'
import { type Result, valueOr } from '@/core/errors/result'
import { integer, isTrue, object, orNull, parseJson, text } from '@/core/json/json_reader'
import { readStoredProfileImage } from '@/domain/profile/stored_profile_image'
import type { ProfileImage } from '@/domain/profile/user_profile'
import type { UserSettingRepository } from '@/domain/settings/user_setting_repository'

/** A photo on its way into the account's profile. */
export interface PendingPhoto {
  /** What the caller calls this photo, also when it tries again. */
  readonly uploadKey: string
  /** As it will stand in the profile. */
  readonly image: ProfileImage
  readonly uploadSessionId: string | null
  /** The file service has all of it. */
  readonly isUploaded: boolean
  /** In milliseconds since the epoch. */
  readonly startedAt: number
  /** The photo whose place it takes. */
  readonly replacedFileId: string | null
}

const readPendingPhoto = object<PendingPhoto>((field) => ({
  uploadKey: field('uploadKey', text),
  image: field('image', readStoredProfileImage),
  uploadSessionId: field('uploadSessionId', text, null),
  isUploaded: field('isUploaded', isTrue),
  startedAt: field('startedAt', integer),
  replacedFileId: field('replacedFileId', text, null),
}))

const keyPrefix = 'profile.photo_upload.'

/**
 * Written before each step of an upload that leaves something behind at a service: whoever finds an entry later goes
 * on there or cleans up. Knows the photos of the running account.
 */
export class ProfilePhotoJournal {
  /** The upload keys of the photos that somebody is busy with. */
  readonly running = new Set<string>()

  constructor(private readonly settings: UserSettingRepository) {}

  async list(): Promise<PendingPhoto[]> {
    const entries = valueOr(await this.settings.getByKeyPrefix(keyPrefix), [])
    return entries
      .filter(({ accountId }) => accountId === AccountContext.currentId)
      .map(({ value }) => parseJson(value, orNull(readPendingPhoto)))
      .filter((photo) => photo !== null)
  }

  save(photo: PendingPhoto): Promise<Result<void>> {
    return this.settings.upsert({ ...keyOf(photo), value: JSON.stringify(photo) })
  }

  delete(photo: PendingPhoto): Promise<Result<void>> {
    return this.settings.delete(keyOf(photo))
  }
}

const keyOf = ({ image }: PendingPhoto) => ({
  accountId: AccountContext.currentId,
  key: keyPrefix + image.fileId,
})
