/** What is known about a picture or video of a movement or measurement, and whether this device has a copy. */
export interface WorkoutMediaCopy {
  /** In bytes. */
  readonly size: number
  /** The file's ETag at the file service; empty if it is not known. */
  readonly version: string
  /** Whether the whole file is on this device. */
  readonly complete: boolean
}

/** `ownerId` is null for files that all accounts on this device share. */
export abstract class WorkoutMediaCopyStore {
  abstract read(ownerId: string | null, fileId: string): Promise<WorkoutMediaCopy | null>
  /** Does nothing if something is stored for the file already. */
  abstract saveIfAbsent(ownerId: string | null, fileId: string, copy: WorkoutMediaCopy): Promise<void>
  abstract save(ownerId: string | null, fileId: string, copy: WorkoutMediaCopy): Promise<void>
}
