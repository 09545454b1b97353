import { filter, type Observable, Subject } from 'rxjs'
import { AccountContext } from '@/core/context/account_context'
import { NetworkFailure } from '@/core/errors/failure'
import { type Result, success } from '@/core/errors/result'
import type { NetworkAvailability } from '@/domain/ports/network_availability'
import type { DownloadMessageFileUseCase } from './download_message_file_use_case'
import type { MessageFileServices } from './message_file_services'
import type { PreviewMessageFileUseCase } from './preview_message_file_use_case'
import type { UploadMessageFileUseCase } from './upload_message_file_use_case'

interface TransferServices
  extends Pick<MessageFileServices, 'messages' | 'operations' | 'transfers' | 'reporter'> {
  readonly preview: Pick<PreviewMessageFileUseCase, 'call'>
  readonly upload: Pick<UploadMessageFileUseCase, 'call'>
  readonly download: Pick<DownloadMessageFileUseCase, 'call'>
  readonly network: Pick<NetworkAvailability, 'onConnectivityChanged'>
}

/**
 * Brings the files of messages to where they belong. What the network has held up goes on when it is back, wherever
 * the user is by then. Messages are named by their local ids.
 */
export class MessageFileTransfers {
  /** What was asked for and not cancelled. */
  private readonly begun = new Set<number>()
  /** The accounts of those that wait for the network. */
  private readonly heldUp = new Map<number, string>()
  private readonly endings = new Subject<number>()

  /** The messages for which nothing runs any more, whatever has come of it. */
  readonly ended: Observable<number> = this.endings

  constructor(private readonly services: TransferServices) {
    const isBack = services.network.onConnectivityChanged.pipe(filter((isOnline) => isOnline))
    isBack.subscribe(() => {
      for (const [messageId, accountId] of [...this.heldUp]) void this.start(accountId, messageId)
    })
  }

  /** Fetches the file, or sends it when its message is still on its way. */
  async start(accountId: string, messageId: number): Promise<Result<void>> {
    this.heldUp.delete(messageId)
    this.begun.add(messageId)
    this.services.reporter.report(messageId, { stage: 'preparing' })
    const moved = await AccountContext.run(accountId, () => this.move(messageId))
    const isWanted = this.begun.delete(messageId)
    if (!moved.ok && isWanted && moved.failure instanceof NetworkFailure)
      this.heldUp.set(messageId, accountId)
    this.endings.next(messageId)
    return moved
  }

  async cancel(messageId: number): Promise<void> {
    this.begun.delete(messageId)
    this.heldUp.delete(messageId)
    this.services.operations.cancel(messageId)
    await this.services.transfers.cancelOperation('privateMessageFile', String(messageId))
    this.endings.next(messageId)
  }

  isMoving(messageId: number): boolean {
    const { operations, transfers } = this.services
    return (
      this.begun.has(messageId) ||
      operations.isRunning(messageId) ||
      transfers.isOperationActive('privateMessageFile', String(messageId))
    )
  }

  private async move(messageId: number): Promise<Result<void>> {
    const { messages, preview, upload, download } = this.services
    const message = await messages.findByLocalId(messageId)
    if (message?.messageId) return download.call(messageId)
    // What fails here the upload tries once more.
    await preview.call(messageId)
    return this.begun.has(messageId) ? upload.call(messageId) : success()
  }
}
