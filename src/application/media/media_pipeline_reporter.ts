import { type Observable, Subject } from 'rxjs'
import type { FilePath } from '@/domain/media/file_path'

export type MediaPipelineStage = 'preparing' | 'encoding' | 'uploading' | 'downloading'

/** How far the file of a message is. */
export interface MediaPipelinePhase {
  readonly stage: MediaPipelineStage
  /** From 0 to 1; absent when nobody knows. */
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

/** Tells the screens what happens to the files of messages before their transfer. */
export class MediaPipelineReporter {
  private readonly reported = new Subject<MediaPipelineEvent>()
  private readonly revised = new Subject<number>()

  private readonly discarded = new Subject<FilePath>()

  readonly events: Observable<MediaPipelineEvent> = this.reported
  /** Messages whose stored description of the file is a new one. */
  readonly payloadRevisions: Observable<number> = this.revised

  /** Files that are about to go: whoever shows or plays one lets go of it. */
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
