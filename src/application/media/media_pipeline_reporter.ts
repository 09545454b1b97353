import { type Observable, Subject } from 'rxjs'
import type { FilePath } from '@/domain/media/file_path'

export type MediaPipelineStage = 'preparing' | 'encoding' | 'uploading' | 'downloading'

/** How far the work on a message's file has come. */
export interface MediaPipelinePhase {
  readonly stage: MediaPipelineStage
  /** From 0 to 1; absent if it is unknown. */
  readonly fraction?: number
}

export interface MediaPipelineEvent {
  /** The message's local id. */
  readonly messageId: number
  readonly phase: MediaPipelinePhase
}

export function percentOf({ fraction = Number.NaN }: MediaPipelinePhase): number | null {
  return Number.isNaN(fraction) ? null : Math.round(Math.min(1, Math.max(0, fraction)) * 100)
}

/** Tells the screens what happens to the files of messages besides their transfer, such as the encoding of a video. */
export class MediaPipelineReporter {
  private readonly reported = new Subject<MediaPipelineEvent>()
  private readonly revised = new Subject<number>()

  private readonly discarded = new Subject<FilePath>()

  readonly events: Observable<MediaPipelineEvent> = this.reported
  /** Emits the local id of a message whose stored description of the file has changed. */
  readonly payloadRevisions: Observable<number> = this.revised

  /** Emits files that are about to be deleted, so that views and players release them. */
  readonly discardedFiles: Observable<FilePath> = this.discarded

  report(messageId: number, phase: MediaPipelinePhase): void {
    this.reported.next({ messageId, phase })
  }

  notifyPayloadRevised(messageId: number): void {
    this.revised.next(messageId)
  }

  notifyDiscarded(path: FilePath): void {
    this.discarded.next(path)
  }
}
