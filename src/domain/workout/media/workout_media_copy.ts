/** What is known of a picture or video of the training whose copy is on this device, or may come. */
export interface WorkoutMediaCopy {
  /** In bytes. */
  readonly size: number
  /** The service's mark of the content; empty when unknown. */
  readonly version: string
  /** All of it is here. */
  readonly complete: boolean
}

/** `ownerId` is null for what all accounts of this device share. */
export abstract class WorkoutMediaCopyStore {
  abstract read(ownerId: string | null, fileId: string): Promise<WorkoutMediaCopy | null>
  /** What is known already stays. */
  abstract saveIfAbsent(ownerId: string | null, fileId: string, copy: WorkoutMediaCopy): Promise<void>
  abstract save(ownerId: string | null, fileId: string, copy: WorkoutMediaCopy): Promise<void>
}
