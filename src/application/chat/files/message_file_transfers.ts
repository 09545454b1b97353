import { filter, type Observable } from 'rxjs'
import { AccountContext } from '@/core/context/account_context'
import { NetworkFailure } from '@/core/errors/failure'
import { flatResult, type Result, success } from '@/core/errors/result'
import type { NetworkAvailability } from '@/domain/device/network_availability'
import type { RetryPrivateMessageUseCase } from '../messages/retry_private_message_use_case'
import type { DownloadMessageFileUseCase } from './download_message_file_use_case'
import type { MessageFileServices } from './message_file_services'
import type { PreviewMessageFileUseCase } from './preview_message_file_use_case'
import type { UnfinishedUploads } from './unfinished_uploads'
import type { UploadMessageFileUseCase } from './upload_message_file_use_case'

interface TransferServices
  extends Pick<MessageFileServices, 'messages' | 'operations' | 'reporter' | 'guard'> {
  readonly retry: Pick<RetryPrivateMessageUseCase, 'call'>
  readonly preview: Pick<PreviewMessageFileUseCase, 'call'>
  readonly upload: Pick<UploadMessageFileUseCase, 'call'>
  readonly download: Pick<DownloadMessageFileUseCase, 'call'>
  readonly network: Pick<NetworkAvailability, 'onConnectivityChanged'>
  readonly unfinished: UnfinishedUploads
}

/**
 * Brings the files of messages to where they belong. What the network has held up goes on when it is back, wherever
 * the user is by then, and what was being sent also after a restart. Messages are named by their local ids.
 */
export class MessageFileTransfers {
  /** The accounts of those that wait for the network. */
  private readonly heldUp = new Map<number, string>()

  /** The messages for which nothing runs any more, whatever has come of it. */
  readonly ended: Observable<number>

  constructor(private readonly services: TransferServices) {
    this.ended = services.operations.ended
    const isBack = services.network.onConnectivityChanged.pipe(filter((isOnline) => isOnline))
    isBack.subscribe(() => {
      for (const [messageId, accountId] of [...this.heldUp]) void this.start(accountId, messageId)
    })
  }

  /**
   * Sends what was on its way when the application ended. What may have ended it is tried once more, one after the
   * other, so that it is known which one does it again; then the user decides.
   */
  async resume(): Promise<void> {
    const unfinished = await this.services.unfinished.getAll()
    for (const { accountId, messageId, endings } of unfinished)
      if (endings === 0) void this.start(accountId, messageId)
    for (const { accountId, messageId, endings } of unfinished)
      if (endings === 1) await this.start(accountId, messageId)
  }

  /** Fetches the file, or sends it when its message is still on its way. */
  async start(accountId: string, messageId: number): Promise<Result<void>> {
    const { operations, reporter, guard } = this.services
    this.heldUp.delete(messageId)
    if (!operations.isRunning(messageId)) reporter.report(messageId, { stage: 'preparing' })
    const moved = await operations.run(messageId, async (signal) => {
      const work = () => AccountContext.run(accountId, () => this.move(accountId, messageId, signal))
      return flatResult(await guard.runAsync(work, { context: 'MessageFileTransfers' }))
    })
    if (!moved.ok && moved.failure instanceof NetworkFailure) this.heldUp.set(messageId, accountId)
    return moved
  }

  cancel(accountId: string, messageId: number): void {
    const { operations, unfinished } = this.services
    this.heldUp.delete(messageId)
    void operations.cancel(messageId)
    // It may take a while to end, and the application can end before.
    void unfinished.delete({ accountId, messageId })
  }

  isMoving(messageId: number): boolean {
    return this.services.operations.isRunning(messageId)
  }

  private async move(accountId: string, messageId: number, signal: AbortSignal): Promise<Result<void>> {
    const { messages, retry, preview, upload, download, unfinished } = this.services
    const message = await messages.findByLocalId(messageId)
    if (message?.messageId) return download.call(messageId, signal)
    if (message?.status === 'failed') {
      // The file alone would arrive, and its message would not follow.
      const retried = await retry.call(accountId, { localId: messageId })
      if (!retried.ok) return retried
    }
    await unfinished.beginPreparing({ accountId, messageId })
    // What fails here the upload tries once more.
    await preview.call(messageId)
    const sent = signal.aborted ? success() : await upload.call(messageId, signal)
    const isHeldUp = !sent.ok && sent.failure instanceof NetworkFailure
    await unfinished[isHeldUp ? 'endPreparing' : 'delete']({ accountId, messageId })
    return sent
  }
}
