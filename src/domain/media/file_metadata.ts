/** What the file service says about a stored file. */
export interface FileMetadata {
  readonly size: number
  readonly ownerId: string
  readonly eTag: string
  /** Gives access to whoever has the URL, but only for a while. */
  readonly downloadUrl: string | null
}
