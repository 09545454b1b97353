import { type FilePath, userFilePath } from '@/domain/media/file_path'
import type { FileType } from '@/domain/media/file_type'
import type { WorkoutMediaUpload } from '@/domain/workout/media/workout_media_upload'

/** Returns the paths of the files that an upload needs until it has ended. */
export function workoutUploadFiles(
  accountId: string,
  { payload, source }: Pick<WorkoutMediaUpload, 'payload' | 'source'>,
) {
  const { fileType, originalUniqueName } = payload
  const previewName = `${originalUniqueName}.preview.jpg`
  return {
    source: ownFile(accountId, fileType, source),
    output: ownFile(accountId, fileType, originalUniqueName),
    previewName,
    preview: ownFile(accountId, 'image', previewName),
  }
}

function ownFile(accountId: string, type: FileType, name: string): FilePath {
  const path = userFilePath(accountId, type, name)
  if (path === null) throw new Error('A stored upload has a name that is none.')
  return path
}
