import type { TextKey } from '@/core/texts/text_table'
import type { NewMediaAttachment } from '../movements/workout_movement'

/** A picture or a video on its way to the file service. */
export interface WorkoutMediaPayload {
  readonly fileType: 'image' | 'video'
  /** On this device and on the file service. */
  readonly originalUniqueName: string
  /** As people read it. */
  readonly displayName: string
  readonly mimeType: string
  /** Empty until the file service knows the file. */
  readonly fileId: string
  readonly uploadSessionId: string | null
  /** In bytes; 0 until the file is prepared, as are its sides. */
  readonly size: number
  readonly width: number
  readonly height: number
  readonly blurHash: string
}

export const workoutUploadPhases = [
  'preparing',
  'processing',
  'uploading',
  'attaching',
  'paused',
  'failed',
] as const

/**
 * A file that is to be shown with a movement or a measurement, and how far it is. It is stored after each step, so
 * that an upload goes on from there after any interruption.
 */
export interface WorkoutMediaUpload {
  readonly payload: WorkoutMediaPayload
  /** The name of the copy of what was picked. */
  readonly source: string
  readonly phase: (typeof workoutUploadPhases)[number]
  /** Why it stands still. */
  readonly error: TextKey | null
  readonly processed: boolean
  readonly uploaded: boolean
  /** The picture that stands in a video's place. */
  readonly thumbnail: WorkoutMediaPayload | null
  readonly thumbnailUploaded: boolean
}

export function attachmentOf({ payload, thumbnail }: WorkoutMediaUpload): NewMediaAttachment {
  const { fileId, fileType, originalUniqueName, mimeType, displayName, blurHash, width, height } = payload
  return {
    fileId,
    fileType,
    fileName: originalUniqueName,
    mimeType,
    displayName,
    thumbnailFileId: thumbnail?.fileId ?? null,
    thumbnailFileName: thumbnail?.originalUniqueName ?? null,
    thumbnailSize: thumbnail?.size ?? null,
    blurHash,
    width,
    height,
  }
}
