import { randomUUID } from 'node:crypto'
import { FieldError, nullable, numberOf, oneOf, optional, text, uuid, wholeOf } from '../../frame/fields.ts'
import { Refusal } from '../../frame/refusal.ts'
import type { Frame } from '../../frame/service.ts'
import { grantAccess } from '../file_access_tokens.ts'
import { deleteFile, type StoredFile } from '../stored_file.ts'

/** A picture or a video that belongs to a movement or to a measurement. */
export interface Attachment {
  id: string
  fileId: string
  /** 1 is a picture, 3 a video. */
  fileType: 1 | 3
  fileName: string
  mimeType: string | null
  isPrimary: boolean
  displayName: string
  thumbnailFileId: string | null
  thumbnailFileName: string | null
  thumbnailSize: number | null
  blurHash: string
  width: number
  height: number
}

/** What clients send about an uploaded file. */
export const attachmentFields = {
  fileId: uuid,
  fileType: oneOf(1, 3),
  fileName: text,
  mimeType: nullable(text),
  displayName: text,
  thumbnailFileId: optional(uuid),
  thumbnailFileName: optional(nullable(text)),
  thumbnailSize: optional(nullable(wholeOf(1))),
  blurHash: text,
  width: numberOf(0),
  height: numberOf(0),
}

type GivenAttachment = { [Key in keyof typeof attachmentFields]: ReturnType<(typeof attachmentFields)[Key]> }

/** The attachments of one movement or measurement. */
export class Attachments {
  constructor(
    private readonly frame: Pick<Frame, 'bytes' | 'state' | 'now'>,
    private readonly all: Attachment[],
  ) {}

  /** Attaches a file. If it is attached already, returns the same attachment: the first answer may have been lost. */
  add(userId: string, given: GivenAttachment, isPrimary = false): Attachment {
    const { thumbnailFileId = null, thumbnailFileName, thumbnailSize } = given
    const known = this.all.find(({ fileId }) => fileId === given.fileId)
    if (known) return known
    const hasPreview = thumbnailFileId !== null
    if (hasPreview !== (thumbnailFileName !== undefined) || hasPreview !== (thumbnailSize !== undefined)) {
      throw new FieldError('the three fields of the thumbnail come together or not at all')
    }
    for (const id of [given.fileId, thumbnailFileId]) {
      const file = id === null ? undefined : this.frame.state.table<StoredFile>('files').get(id)
      if (id !== null && (file?.ownerId !== userId || file.completedAt === null)) {
        throw new FieldError(`${id} is no uploaded file of this user`)
      }
    }
    const attachment = {
      ...given,
      id: randomUUID(),
      isPrimary: false,
      thumbnailFileId,
      thumbnailFileName: thumbnailFileName ?? null,
      thumbnailSize: thumbnailSize ?? null,
    }
    this.all.push(attachment)
    if (isPrimary || this.all.length === 1) this.prefer(attachment.id)
    return attachment
  }

  /** Makes this attachment the primary one. */
  prefer(id: string | undefined) {
    this.get(id)
    for (const one of this.all) one.isPrimary = one.id === id
  }

  delete(id: string | undefined) {
    const removed = this.get(id)
    this.all.splice(this.all.indexOf(removed), 1)
    if (removed.isPrimary && this.all[0]) this.all[0].isPrimary = true
    for (const fileId of filesOf(removed)) deleteFile(this.frame, fileId)
  }

  /** Deletes the file of an abandoned upload. Refuses to delete a file that is attached. */
  discard(userId: string, fileId: string | undefined) {
    if (this.all.some((one) => filesOf(one).includes(fileId ?? ''))) {
      throw new Refusal('workout.movement.already_attached', 409)
    }
    const file = this.frame.state.table<StoredFile>('files').get(fileId ?? '')
    if (file?.ownerId === userId) deleteFile(this.frame, file.id)
  }

  /** Returns a token with which the user can fetch the file and its preview. */
  token(userId: string, id: string | undefined) {
    return { token: grantAccess(this.frame, userId, filesOf(this.get(id))).accessToken }
  }

  private get(id: string | undefined): Attachment {
    const attachment = this.all.find((one) => one.id === id)
    if (!attachment) throw new Refusal('errors.not_found', 404)
    return attachment
  }
}

const filesOf = ({ fileId, thumbnailFileId }: Attachment): string[] =>
  thumbnailFileId === null ? [fileId] : [fileId, thumbnailFileId]
