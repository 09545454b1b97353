import type { TextKey } from '@/core/texts/text_table'
import type { NewMediaAttachment } from '../movements/workout_movement'

/** A picture or a video on its way to the file service. */
export interface WorkoutMediaPayload {
  readonly fileType: 'image' | 'video'
  /** The name of the file on this device and at the file service. */
  readonly originalUniqueName: string
  /** The name that users see. */
  readonly displayName: string
  readonly mimeType: string
  /** Empty until the file service knows the file. */
  readonly fileId: string
  readonly uploadSessionId: string | null
  /** In bytes. 0 until the file has been prepared, like width and height, which stay 0 for preview pictures. */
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
 * The upload of a file that is to be attached to a movement or a measurement. Its state is stored after each step, so
 * that it can continue from there after an interruption.
 */
export interface WorkoutMediaUpload {
  readonly payload: WorkoutMediaPayload
  /** The name of the local copy of the file that the user has picked. */
  readonly source: string
  readonly phase: (typeof workoutUploadPhases)[number]
  /** Why the upload was paused or has failed. Null while it is running, and if the application ended meanwhile. */
  readonly error: TextKey | null
  readonly processed: boolean
  readonly uploaded: boolean
  /** The preview picture of a video. Null for pictures, and until it has been drawn. */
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
