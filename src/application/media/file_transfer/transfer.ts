import { CancellationToken } from '@/core/network/cancellation_token'
import type { FileOperationMetadata, FileProgressEvent } from '@/domain/media/file_operation'

/** In milliseconds between two progress events: often enough for a smooth progress bar. */
const publishingInterval = 150

/** A running transfer, which publishes its progress. */
export class Transfer {
  readonly cancelToken = new CancellationToken()
  /** Settles when the transfer no longer uses its file. */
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

  /** Publishes that the transfer has stopped early, because it has failed or was cancelled. */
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
