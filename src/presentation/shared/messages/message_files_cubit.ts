import { merge } from 'rxjs'
import type {
  DecryptedMessageResult,
  DecryptMessageListUseCase,
} from '@/application/chat/encryption/decrypt_message_list_use_case'
import type { MessageFileTransfers } from '@/application/chat/files/message_file_transfers'
import type { FileTransferService } from '@/application/media/file_transfer/file_transfer_service'
import type { MediaPipelinePhase, MediaPipelineReporter } from '@/application/media/media_pipeline_reporter'
import type { Result } from '@/core/errors/result'
import type { TextKey } from '@/core/texts/text_table'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import type { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import { type FileProgressEvent, localMessageIdOf } from '@/domain/media/file_operation'
import { type FilePath, temporaryPath, userFilePath } from '@/domain/media/file_path'
import { type MediaMessage, parseMediaMessage } from '@/domain/media/media_message'
import type { PrivateFiles } from '@/platform/files/private_files'
import { Cubit } from '@/platform/state_holders/cubit'

/** The file of a message, as a screen shows it. */
export interface MessageFile {
  readonly media: MediaMessage
  readonly path: FilePath
  /** The whole file is on this device, or this device has to send it. */
  readonly isHere: boolean
  /**
   * The file of a picture, from the moment it was picked, or of a video's preview. Null for a voice, and if that file
   * is not here.
   */
  readonly picture: { readonly path: FilePath; readonly fileKey: string | null } | null
  /**
   * - `waiting`: the file can be downloaded.
   * - `moving`: it is being prepared, uploaded or downloaded; `phase` says how far.
   * - `stopped`: the transfer was cancelled or has failed, and can be tried again.
   * - `lost`: it could not be sent and is not here, for example because a video could not be copied.
   * - `done`: the file has been uploaded or downloaded.
   */
  readonly status: 'waiting' | 'moving' | 'stopped' | 'lost' | 'done'
  readonly phase: MediaPipelinePhase
}

/**
 * By the local ids of the messages; null for a file that cannot be used, because it is damaged or its message could not
 * be decrypted.
 */
export type MessageFiles = ReadonlyMap<number, MessageFile | null>

export interface MessageFilesServices {
  readonly messages: Pick<PrivateMessageRepository, 'findByLocalId'>
  readonly decryption: Pick<DecryptMessageListUseCase, 'call'>
  readonly files: PrivateFiles
  readonly moving: Pick<MessageFileTransfers, 'start' | 'cancel' | 'isMoving' | 'ended'>
  readonly transfers: Pick<FileTransferService, 'progress'>
  readonly reporter: MediaPipelineReporter
}

/** The files of the messages on a screen, with the progress of their transfers, whoever has started these. */
export class MessageFilesCubit extends Cubit<MessageFiles, TextKey> {
  /** Messages with damaged files. Another download would bring the same file again, at the user's cost. */
  private readonly damaged = new Set<number>()

  constructor(
    private readonly accountId: string,
    private readonly services: MessageFilesServices,
  ) {
    super(new Map())
    const { transfers, moving, reporter } = services
    this.own(transfers.progress.subscribe((event) => this.follow(event)))
    this.own(reporter.events.subscribe(({ messageId, phase }) => this.move(messageId, phase)))
    this.own(merge(moving.ended, reporter.payloadRevisions).subscribe((messageId) => this.refresh(messageId)))
  }

  /** Adds the files of the given messages, which all have to be media messages. */
  readonly show = async (messages: readonly DecryptedMessageResult[]): Promise<void> => {
    const found = await Promise.all(messages.map((message) => this.describe(message)))
    this.emit(new Map([...this.state, ...found.filter((file) => file !== null)]))
  }

  readonly hide = (messageId: number): void => {
    this.emit(new Map([...this.state].filter(([id]) => id !== messageId)))
  }

  /**
   * Fetches the file, or sends it when its message is still on its way. `copy` brings the file of a new message to its
   * place first.
   */
  readonly transfer = async (messageId: number, copy?: () => Promise<Result<void>>): Promise<void> => {
    const moved = await this.services.moving.start(this.accountId, messageId, { copy })
    if (!moved.ok && moved.failure.messageKey === 'errors.file_damaged') this.damaged.add(messageId)
    await this.refresh(messageId)
    // If the message was deleted meanwhile, nobody needs to know of the failure. A new one may not be shown yet.
    if (!moved.ok && (await this.services.messages.findByLocalId(messageId))) {
      this.announce(moved.failure.messageKey)
    }
  }

  readonly cancel = (messageId: number): void => this.services.moving.cancel(this.accountId, messageId)

  private follow({ key, isCompleted, isCanceled, transferredBytes, totalBytes }: FileProgressEvent): void {
    const messageId = localMessageIdOf(key)
    const file = messageId === null ? undefined : this.state.get(messageId)
    if (messageId === null || !file) return
    // An uploaded file is done, even if its message still has to be sent.
    if (isCompleted) this.emit(new Map(this.state).set(messageId, { ...file, status: 'done' }))
    if (isCompleted || isCanceled) return void this.refresh(messageId)
    const stage = file.isHere ? 'uploading' : 'downloading'
    this.move(messageId, { stage, fraction: totalBytes > 0 ? transferredBytes / totalBytes : undefined })
  }

  private move(messageId: number, phase: MediaPipelinePhase): void {
    const file = this.state.get(messageId)
    if (file) this.emit(new Map(this.state).set(messageId, { ...file, status: 'moving', phase }))
  }

  /** Reads the message and its file again. */
  private async refresh(messageId: number): Promise<void> {
    if (!this.state.has(messageId)) return
    const message = await this.services.messages.findByLocalId(messageId)
    const opened = message ? await this.services.decryption.call([message]) : []
    if (!this.state.has(messageId)) return
    if (opened.length > 0) await this.show(opened)
    else this.hide(messageId)
  }

  /** Returns null if there is nothing new to show: a message that may open later does not count as damaged. */
  private async describe({
    message,
    lacksKey,
  }: DecryptedMessageResult): Promise<[number, MessageFile | null] | null> {
    const { files, moving } = this.services
    const { id, senderId, type } = message
    const media = parseMediaMessage(message.payload.content, type)
    const path = media && userFilePath(senderId, media.type, media.originalUniqueName)
    if (id === null || lacksKey) return null
    const wanted = this.begin(`file ${id}`)
    if (!path || this.damaged.has(id)) return [id, null]
    const isReady = await files.exists(path)
    // For an unsent message, this path holds the picked file until it has been prepared. For a received message, it
    // would be an incomplete download.
    const picked = temporaryPath(path)
    const isPicked = !isReady && message.messageId === null && (await files.exists(picked))
    const isHere = isReady || isPicked
    const found = await this.findPicture(message, media, isHere ? (isPicked ? picked : path) : null)
    // A later call has newer information.
    if (!wanted()) return null
    const isMoving = moving.isMoving(id)
    const known = this.state.get(id)
    // Next, a prepared picture is encrypted, which changes its file. So the view keeps the picture that it shows now.
    const isBeingSealed = isMoving && media.type === 'image' && media.fileKey === null
    const picture = (isBeingSealed && known?.picture) || found
    const phase = (isMoving && known?.phase) || { stage: 'preparing' }
    const isSent = message.messageId !== null || message.isFileSent || known?.status === 'done'
    const wasTried = !isSent || (known && known.status !== 'waiting')
    const stopped = message.status === 'failed' && !isHere ? 'lost' : 'stopped'
    const status = isHere && isSent ? 'done' : isMoving ? 'moving' : wasTried ? stopped : 'waiting'
    return [id, { media, path, isHere: isHere || !isSent, picture, status, phase }]
  }

  private async findPicture(
    { senderId }: PrivateMessage,
    media: MediaMessage,
    file: FilePath | null,
  ): Promise<MessageFile['picture']> {
    if (media.type === 'image') return file === null ? null : { path: file, fileKey: media.fileKey }
    const name = media.type === 'video' ? media.thumbnailOriginalUniqueName : null
    const path = name && userFilePath(senderId, 'image', name)
    if (media.type !== 'video' || !path || !(await this.services.files.exists(path))) return null
    return { path, fileKey: media.thumbnailFileKey }
  }
}
