import { FormatException } from '@/core/exceptions/format_exception'
import { integer, type JsonReader, number, object, text } from '@/core/json/json_reader'
import { isTextKey, type TextKey } from '@/core/texts/text_table'
import {
  type WorkoutMediaPayload,
  type WorkoutMediaUpload,
  workoutUploadPhases,
} from '@/domain/workout/media/workout_media_upload'

const fileType: JsonReader<WorkoutMediaPayload['fileType']> = (value) => {
  if (value !== 'image' && value !== 'video') throw new FormatException('Invalid movement media type.')
  return value
}

export const readPayload = object<WorkoutMediaPayload>((field) => ({
  originalUniqueName: field('originalUniqueName', text),
  displayName: field('displayName', text),
  fileId: field('fileId', text),
  uploadSessionId: field('uploadSessionId', text, null),
  size: field('size', integer),
  mimeType: field('mimeType', text),
  fileType: field('fileType', fileType),
  blurHash: field('blurHash', text, ''),
  width: field('width', number, 0),
  height: field('height', number, 0),
}))

export function payloadToJson({ uploadSessionId, ...payload }: WorkoutMediaPayload) {
  return { ...payload, ...(uploadSessionId !== null && { uploadSessionId }) }
}

/** An upload without a known phase counts as paused. */
export function readPhase(name: string | null): WorkoutMediaUpload['phase'] {
  return workoutUploadPhases.find((phase) => phase === name) ?? 'paused'
}

export function readError(key: string | null): TextKey | null {
  return key !== null && isTextKey(key) ? key : null
}
