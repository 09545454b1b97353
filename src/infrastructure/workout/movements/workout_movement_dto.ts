import { FormatException } from '@/core/exceptions/format_exception'
import { anyInteger, anyText, looseList, objectInEitherCase, text } from '@/core/json/json_reader'
import { fileTypeValue } from '@/domain/media/file_type'
import type {
  MovementCategory,
  NewMediaAttachment,
  WorkoutMovement,
} from '@/domain/workout/movements/workout_movement'
import { readAttachment } from '../programs/program_tree_dto'

export const readMovement = objectInEitherCase<WorkoutMovement>((field) => ({
  movementId: field('id', anyText, ''),
  name: field('name', anyText, ''),
  createdByPersonId: field('createdByPersonId', anyText, ''),
  movementCategoryId: field('movementCategoryId', anyText, ''),
  attachments: field('attachments', looseList(readAttachment), []),
}))

/** `told`: the values that were sent with a change, because the service may leave them out of its answer. */
export const readMovementCategory = (told: { id: string; name: string } = { id: '', name: '' }) =>
  objectInEitherCase<MovementCategory>((field) => ({
    id: field('id', anyText, told.id),
    name: field('name', anyText, told.name),
    orderId: field('orderId', anyInteger, 0),
    movementCount: field('movementCount', anyInteger, 0),
  }))

export function attachmentToJson(attachment: NewMediaAttachment): Record<string, unknown> {
  const { thumbnailFileId, thumbnailFileName, thumbnailSize, ...file } = attachment
  const thumbnail = thumbnailFileId ? { thumbnailFileId, thumbnailFileName, thumbnailSize } : {}
  return { ...file, fileType: fileTypeValue(file.fileType), ...thumbnail }
}

/** Reads the token with which a file can be downloaded. */
export const readMediaToken = objectInEitherCase((field) => {
  const token = field('token', text, '')
  if (!token) throw new FormatException('Invalid media grant.')
  return token
})
