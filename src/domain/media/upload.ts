/** Announces a file to the file service before its bytes are sent. */
export interface UploadRequest {
  readonly fileName: string
  /** How long the service keeps the file; null for ever. */
  readonly ttlSeconds: number | null
  readonly mimeType: string
  readonly fileSize: number
  readonly isPublic: boolean
  /** How the file is protected, as in "AES256"; left out for public files. */
  readonly encryptionType?: string
}

/** The file service's answer to an `UploadRequest`. */
export interface InitiatedUpload {
  readonly fileId: string
  readonly uploadSessionId: string | null
  /** The path by which other services know the file; null if it is not public. */
  readonly filePath: string | null
  /** "single" if the whole file is sent in one request. */
  readonly uploadType: string
  readonly chunkSize: number
  readonly totalParts: number
  /** May lack the URLs of some parts. */
  readonly uploadUrls: readonly PartUploadUrl[]
}

/** The URL for one part. It gives access to whoever has it, but only for a while. */
export interface PartUploadUrl {
  /** Counted from 1. */
  readonly partNumber: number
  readonly uploadUrl: string
}

/** How much of a file the file service has received. */
export interface UploadStatus {
  readonly fileId: string
  readonly status: string
  readonly totalParts: number
  readonly chunkSize: number
  readonly completedParts: readonly number[]
}

/** Whether the service has already put the parts together. */
export function isFinalized({ status }: UploadStatus): boolean {
  return ['completed', 'complete', 'finished', 'available'].includes(status.trim().toLowerCase())
}

export function missingParts({ totalParts, completedParts }: UploadStatus): number[] {
  const all = Array.from({ length: totalParts }, (_, index) => index + 1)
  return all.filter((part) => !completedParts.includes(part))
}
