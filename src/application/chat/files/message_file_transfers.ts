import { filter, type Observable } from 'rxjs'
import { AccountContext } from '@/core/context/account_context'
import {
  CryptoCorruptedFailure,
  type Failure,
  FileTooLargeFailure,
  ForbiddenFailure,
  UnknownFailure,
  ValidationFailure,
} from '@/core/errors/failure'
import { failed, flatResult, type Result, success } from '@/core/errors/result'
import type { OutboundMessageRepository } from '@/domain/chat/messages/outbound_message_repository'
import type { NetworkAvailability } from '@/domain/device/network_availability'
import type { RetryPrivateMessageUseCase } from '../messages/retry_private_message_use_case'
import type { DownloadMessageFileUseCase } from './download_message_file_use_case'
import type { MessageFileServices } from './message_file_services'
import type { PreviewMessageFileUseCase } from './preview_message_file_use_case'
import type { UnfinishedUploads } from './unfinished_uploads'
import type { UploadMessageFileUseCase } from './upload_message_file_use_case'

interface TransferServices
  extends Pick<MessageFileServices, 'messages' | 'operations' | 'reporter' | 'accounts' | 'guard'> {
  readonly drafts: Pick<OutboundMessageRepository, 'transitionOutboundDraft'>
  readonly retry: Pick<RetryPrivateMessageUseCase, 'call'>
  readonly preview: Pick<PreviewMessageFileUseCase, 'call'>
  readonly upload: Pick<UploadMessageFileUseCase, 'call'>
  readonly download: Pick<DownloadMessageFileUseCase, 'call'>
  readonly network: Pick<NetworkAvailability, 'onConnectivityChanged'>
  readonly unfinished: UnfinishedUploads
}

const firstPause = 5_000
const longestPause = 3_600_000
/** In milliseconds. An unknown error, such as one of the phone's encoder, counts as permanent if it lasts longer. */
const hopelessAfter = 60_000

interface StartOptions {
  /** In milliseconds, before the next try if this one fails. */
  readonly pause?: number
  /** Brings the picked file of a new message to its place. If that fails, the file is lost. */
  readonly copy?: () => Promise<Result<void>>
}

/** A failed transfer that waits to be tried again. */
interface HeldUp {
  readonly accountId: string
  readonly timer: ReturnType<typeof setTimeout>
}

/**
 * Uploads and downloads the files of messages. A failed transfer is retried by itself, on whatever page the user is:
 * after ever longer pauses, and when the network is back. Uploads also continue after a restart or the next sign-in.
 * The retries end if the file is refused or an unknown error persists, and for a download also if the disk is full.
 * Messages are identified by their local ids.
 */
export class MessageFileTransfers {
  private readonly heldUp = new Map<number, HeldUp>()

  /** Emits each message whose transfer has ended, successfully or not. */
  readonly ended: Observable<number>

  constructor(private readonly services: TransferServices) {
    this.ended = services.operations.ended
    const isBack = services.network.onConnectivityChanged.pipe(filter((isOnline) => isOnline))
    isBack.subscribe(() => {
      for (const [messageId, { accountId }] of [...this.heldUp]) void this.start(accountId, messageId)
    })
  }

  /**
   * Continues the uploads that were interrupted when the application or a sign-in ended. Those that may have crashed
   * the application are tried once more, one after the other, to find out which one causes the crash. After a second
   * crash, the user has to start the upload.
   */
  async resume(): Promise<void> {
    const { accounts, unfinished: uploads } = this.services
    const unfinished = (await uploads.getAll()).filter(({ accountId }) => accounts.captureSession(accountId))
    for (const { accountId, messageId, endings } of unfinished)
      if (endings === 0) void this.start(accountId, messageId)
    for (const { accountId, messageId, endings } of unfinished)
      if (endings === 1) await this.start(accountId, messageId)
  }

  /** Downloads the file of a message, or uploads it if the message has not been sent yet. */
  async start(
    accountId: string,
    messageId: number,
    { pause = firstPause, copy }: StartOptions = {},
  ): Promise<Result<void>> {
    const { operations, reporter, guard } = this.services
    this.release(messageId)
    if (!operations.isRunning(messageId)) reporter.report(messageId, { stage: 'preparing' })
    const moved = await operations.run(messageId, async (signal) => {
      const work = () =>
        AccountContext.run(accountId, () => this.move(accountId, messageId, signal, { pause, copy }))
      return flatResult(await guard.runAsync(work, { context: 'MessageFileTransfers' }))
    })
    if (!moved.ok && !isRefusal(moved.failure, pause)) this.hold(accountId, messageId, pause)
    return moved
  }

  cancel(accountId: string, messageId: number): void {
    const { operations, unfinished } = this.services
    this.release(messageId)
    void operations.cancel(messageId)
    // Deleted now: if the application ended before the transfer has stopped, the next start would continue it.
    void unfinished.delete({ accountId, messageId })
  }

  isMoving(messageId: number): boolean {
    return this.services.operations.isRunning(messageId)
  }

  private async move(
    accountId: string,
    messageId: number,
    signal: AbortSignal,
    { pause, copy }: StartOptions & { readonly pause: number },
  ): Promise<Result<void>> {
    const { messages, drafts, retry, preview, upload, download, unfinished, reporter } = this.services
    const message = await messages.findByLocalId(messageId)
    if (message?.messageId) {
      const fetched = await download.call(messageId, signal)
      if (fetched.ok || fetched.failure.messageKey !== 'errors.storage_full') return fetched
      // The disk is full. Each retry would download the data again, at the user's cost.
      return failed(new FileTooLargeFailure('errors.storage_full'))
    }
    if (message?.status === 'failed') {
      // Queues the message again. Otherwise, its file would be uploaded, but the message would not be sent.
      const retried = await retry.call(accountId, { localId: messageId })
      if (!retried.ok) return retried
    }
    await unfinished.beginPreparing({ accountId, messageId })
    const copied = copy ? await copy() : success()
    if (copy) reporter.notifyPayloadRevised(messageId)
    // If the preview fails, the upload tries it again.
    if (copied.ok) await preview.call(messageId)
    // Without a copy of its file, the message can never be sent.
    const sent = !copied.ok
      ? failed(new ValidationFailure(copied.failure.messageKey))
      : signal.aborted
        ? success()
        : await upload.call(messageId, signal)
    const isRefused = !sent.ok && isRefusal(sent.failure, pause)
    if (isRefused && message) {
      const draft = { accountId, peerId: message.receiverId, localId: messageId }
      await drafts.transitionOutboundDraft(draft, 'sending', 'failed')
    }
    // Done last: if the application ends before, the next start tries the upload again.
    await unfinished[sent.ok || isRefused ? 'delete' : 'endPreparing']({ accountId, messageId })
    return sent
  }

  private hold(accountId: string, messageId: number, pause: number): void {
    this.release(messageId)
    // The account has signed out: its uploads continue after the next sign-in.
    if (!this.services.accounts.captureSession(accountId)) return
    const next = Math.min(2 * pause, longestPause)
    const timer = setTimeout(() => void this.start(accountId, messageId, { pause: next }), pause)
    this.heldUp.set(messageId, { accountId, timer })
  }

  private release(messageId: number): void {
    clearTimeout(this.heldUp.get(messageId)?.timer)
    this.heldUp.delete(messageId)
  }
}

/** Whether the same file would be refused again. All other errors can pass. `pause`: about how long it was retried. */
function isRefusal(failure: Failure, pause: number): boolean {
  if (failure instanceof UnknownFailure) return pause > hopelessAfter
  const refusals = [ValidationFailure, FileTooLargeFailure, ForbiddenFailure, CryptoCorruptedFailure]
  return refusals.some((refusal) => failure instanceof refusal)
}
