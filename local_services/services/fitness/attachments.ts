/** A picture or a video that belongs to a movement or a measurement. */
export interface Attachment {
  id: string
  fileId: string
  /** As files are counted everywhere: 1 is a picture, 3 a video. */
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
