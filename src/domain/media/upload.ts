/** What the file service is told of a file before its bytes. */
export interface UploadRequest {
  readonly fileName: string
  /** How long the service keeps the file; null for ever. */
  readonly ttlSeconds: number | null
  readonly mimeType: string
  readonly fileSize: number
  readonly isPublic: boolean
  /** Only for files that are protected in some way. */
  readonly encryptionType?: string
}

/** An upload that the file service is ready for. */
export interface InitiatedUpload {
  readonly fileId: string
  readonly uploadSessionId: string | null
  /** The file as other services know it, for public ones. */
  readonly filePath: string | null
  /** "single" for one request with the whole file. */
  readonly uploadType: string
  readonly chunkSize: number
  readonly totalParts: number
  /** Perhaps not those of all parts. */
  readonly uploadUrls: readonly PartUploadUrl[]
}

/** Where one part goes; the address is its own permission, for a while. */
export interface PartUploadUrl {
  /** From 1 on. */
  readonly partNumber: number
  readonly uploadUrl: string
}

/** How much of an upload the file service has. */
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
