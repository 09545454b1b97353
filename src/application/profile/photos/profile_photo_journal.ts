import { AccountContext } from '@/core/context/account_context'
import { type Result, valueOr } from '@/core/errors/result'
import { integer, isTrue, object, orNull, parseJson, text } from '@/core/json/json_reader'
import { readStoredProfileImage } from '@/domain/profile/stored_profile_image'
import type { ProfileImage } from '@/domain/profile/user_profile'
import type { UserSettingRepository } from '@/domain/settings/user_setting_repository'

/** A photo that is being added to the account's profile. */
export interface PendingPhoto {
  /** Identifies the photo for the caller. Stays the same for another attempt. */
  readonly uploadKey: string
  /** The photo's entry in the profile. */
  readonly image: ProfileImage
  readonly uploadSessionId: string | null
  /** Whether the file service has the whole file. */
  readonly isUploaded: boolean
  /** In milliseconds since the epoch. */
  readonly startedAt: number
  /** The photo that this one replaces. */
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
 * Records the steps of each upload that may leave something behind at a service, so that a later attempt can continue
 * or clean up. Contains the photos of the account in `AccountContext`.
 */
export class ProfilePhotoJournal {
  /** The upload keys of the photos that are being added at the moment. */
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
