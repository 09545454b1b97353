import type { Observable } from 'rxjs'
import type { MediaPipelinePhase } from '@/application/services/media/media_pipeline_reporter'
import type { MediaMessage } from '@/domain/entities/media/media_message'
import type { FilePath } from '@/domain/value_objects/files/file_path'

/** The file of a message, as a screen shows it. */
export interface FileStateViewModel {
  readonly media: MediaMessage
  readonly path: FilePath
  /** The whole file is on this device. One that is being sent is there too. */
  readonly isHere: boolean
  /** The picture that announces a video, once it is here. */
  readonly thumbnailPath: FilePath | null
  /**
   * - `waiting`: it can be fetched.
   * - `moving`: it is being prepared, sent or fetched; `phase` says how far.
   * - `stopped`: it was cancelled or has failed, and can be tried again.
   * - `done`: it is where it belongs.
   */
  readonly status: 'waiting' | 'moving' | 'stopped' | 'done'
  readonly phase: MediaPipelinePhase
}

/** The files of the messages on a screen, by the local ids of the messages. */
export interface MessageFiles {
  readonly state: ReadonlyMap<number, FileStateViewModel>
  readonly stream: Observable<ReadonlyMap<number, FileStateViewModel>>
  /** Fetches the file, or sends it when its message is still on its way. */
  transfer(localId: number): Promise<void>
  cancel(localId: number): Promise<void>
}
