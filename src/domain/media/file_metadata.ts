/** What the file service says of a file that it keeps. */
export interface FileMetadata {
  readonly size: number
  readonly ownerId: string
  readonly eTag: string
  /** Its own permission, for a while. */
  readonly downloadUrl: string | null
}
