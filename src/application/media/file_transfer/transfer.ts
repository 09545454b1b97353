import { CancellationToken } from '@/core/network/cancellation_token'
import type { FileOperationMetadata, FileProgressEvent } from '@/domain/media/file_operation'

/** Often enough for a bar that moves evenly. */
const publishingInterval = 150

/** One running transfer, and what others hear of it. */
export class Transfer {
  readonly cancelToken = new CancellationToken()
  /** Settles when it touches its file no more. */
  ended: Promise<unknown> = Promise.resolve()
  private publishedAt = Number.NEGATIVE_INFINITY

  constructor(
    readonly metadata: FileOperationMetadata,
    private readonly publish: (event: FileProgressEvent) => void,
  ) {
    const { signal } = metadata
    if (signal?.aborted) this.cancel()
    else signal?.addEventListener('abort', () => this.cancel(), { once: true })
  }

  get isCancelled(): boolean {
    return this.cancelToken.isCancelled
  }

  moved(transferredBytes: number, totalBytes: number): void {
    const isEnd = transferredBytes === 0 || transferredBytes === totalBytes
    const now = performance.now()
    if (this.isCancelled || (!isEnd && now - this.publishedAt <= publishingInterval)) return
    this.publishedAt = now
    this.tell({ transferredBytes, totalBytes })
  }

  complete(totalBytes: number): void {
    if (!this.isCancelled) this.tell({ transferredBytes: totalBytes, totalBytes, isCompleted: true })
  }

  /** It has ended before its time, by a fault or by its user. */
  tellStopped(): void {
    this.tell({ isCanceled: true })
  }

  private cancel(): void {
    if (this.isCancelled) return
    this.cancelToken.cancel()
    this.tellStopped()
  }

  private tell(change: Partial<FileProgressEvent>): void {
    const { requestSource, id, accountId } = this.metadata
    this.publish({
      key: { requestSource, id },
      accountId,
      transferredBytes: 0,
      totalBytes: 0,
      isCompleted: false,
      isCanceled: false,
      ...change,
    })
  }
}
