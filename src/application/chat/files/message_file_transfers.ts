import { filter, type Observable, Subject } from 'rxjs'
import { AccountContext } from '@/core/context/account_context'
import { NetworkFailure } from '@/core/errors/failure'
import { type Result, success, valueOr } from '@/core/errors/result'
import type { NetworkAvailability } from '@/domain/device/network_availability'
import { unfinishedUploadKeyPrefix } from '@/domain/settings/user_setting_keys'
import type { UserSettingRepository } from '@/domain/settings/user_setting_repository'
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
  readonly settings: Pick<UserSettingRepository, 'upsert' | 'delete' | 'getByKeyPrefix'>
}

/**
 * Brings the files of messages to where they belong. What the network has held up goes on when it is back, wherever
 * the user is by then, and what was being sent also after a restart. Messages are named by their local ids.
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

  /** Sends what was on its way when the application ended. */
  async resume(): Promise<void> {
    const unfinished = valueOr(await this.services.settings.getByKeyPrefix(unfinishedUploadKeyPrefix), [])
    for (const { accountId, key } of unfinished)
      void this.start(accountId, Number(key.slice(unfinishedUploadKeyPrefix.length)))
  }

  /** Fetches the file, or sends it when its message is still on its way. */
  async start(accountId: string, messageId: number): Promise<Result<void>> {
    this.heldUp.delete(messageId)
    this.begun.add(messageId)
    this.services.reporter.report(messageId, { stage: 'preparing' })
    const moved = await AccountContext.run(accountId, () => this.move(accountId, messageId))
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

  private async move(accountId: string, messageId: number): Promise<Result<void>> {
    const { messages, preview, upload, download, settings } = this.services
    const message = await messages.findByLocalId(messageId)
    if (message?.messageId) return download.call(messageId)
    const note = { accountId, key: `${unfinishedUploadKeyPrefix}${messageId}` }
    await settings.upsert({ ...note, value: 'true' })
    // What fails here the upload tries once more.
    await preview.call(messageId)
    const sent = this.begun.has(messageId) ? await upload.call(messageId) : success()
    if (sent.ok || !(sent.failure instanceof NetworkFailure)) await settings.delete(note)
    return sent
  }
}
