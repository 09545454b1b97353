import {
  isMediaRefused,
  type PickedMedia,
  type SendMediaMessageParams,
} from '@/application/chat/files/send_media_message_use_case'
import { GrowingFile } from '@/application/media/growing_file'
import { mapResult, type Result } from '@/core/errors/result'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import { createUniqueName, type FilePath, temporaryPath, userFilePath } from '@/domain/media/file_path'
import { deviceTime } from '@/platform/calendar/device_time'
import { wait } from '@/platform/promises/wait'
import type { MessageFilesCubit } from '@/presentation/shared/messages/message_files_cubit'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'
import type { ChatSettings } from './chat_settings'
import type { OngoingActions } from './ongoing_actions'
import type { Replies } from './replies'
import type { UnreadMessages } from './unread_messages'

const actionOf = { image: 'image', video: 'video', voice: 'audio' } as const
const extensionOf = { image: 'jpg', video: 'mp4', voice: 'aac' } as const

const voice = { type: 'voice' } as const

const firstPause = 5_000
const longestPause = 60_000

/** A file that is about to become a message. */
interface NewFile {
  readonly name: string
  /** The temporary path at which the file has to be until it is prepared for the upload. */
  readonly path: FilePath
}

/** A voice recording. `copy` writes it to its path while the user is still speaking. */
export interface RecordedFile extends NewFile {
  readonly copy: GrowingFile
}

/**
 * The state of the chat when the user sent a file. It can change before the file is ready, for example by other
 * messages.
 */
export interface SendingTap {
  readonly answered: PrivateMessageViewModel | null
  readonly latestSentAt: number | null
  readonly sentAt: number
  /** The chat's timer at the moment of the tap. Copying a large file takes time, in which the user may change it. */
  readonly timer: Promise<Result<number | null>>
  /** Resolves to false if the conversation was cleared since, and the file with it. */
  readonly isWanted: () => Promise<boolean>
}

/** Sends pictures, videos and voices: first the message is stored and shown, then its file is prepared and uploaded. */
export class MediaSending {
  constructor(
    private readonly chat: ChatContext,
    private readonly actions: Pick<OngoingActions, 'begin'>,
    private readonly settings: Pick<ChatSettings, 'timer'>,
    private readonly replies: Pick<Replies, 'take' | 'selectAgain'>,
    private readonly unread: Pick<UnreadMessages, 'answer'>,
    private readonly files: Pick<MessageFilesCubit, 'transfer'>,
    private readonly services: Pick<ChatServices, 'sendMedia' | 'privateFiles' | 'recordings' | 'guard'>,
  ) {}

  /** Sends a copy of the picked file, which itself is not changed. */
  async sendPicked(content: Blob, media: PickedMedia): Promise<void> {
    const tap = this.tap()
    const file = this.newFile(media.type)
    // Copying a large video takes a while, so its message is there before.
    const copy = media.type === 'video' ? () => this.write(file, content) : undefined
    const stored = await (copy ? this.storeMessage(file, media, tap) : this.store(file, content, media, tap))
    if (stored.ok) return this.follow(stored.value, media, copy)
    this.giveUp(tap)
    this.chat.tell(stored.failure)
  }

  newRecording(): RecordedFile {
    const file = this.newFile('voice')
    return { ...file, copy: new GrowingFile(this.services.privateFiles, file.path) }
  }

  /** Notes the recording, so that the next start sends it if the application is closed before its message is stored. */
  async noteRecorded({ name }: RecordedFile, tap: SendingTap): Promise<void> {
    const recording = await this.describe(name, voice, tap)
    if (recording.ok) await this.services.recordings.note(this.accountId, recording.value)
  }

  async discardRecorded({ name, path, copy }: RecordedFile): Promise<void> {
    const { recordings, privateFiles, guard } = this.services
    copy.end()
    await recordings.forget(this.accountId, name)
    await guard.runBoundary(() => privateFiles.delete(path), 'MediaSending.discardRecorded')
  }

  /**
   * Sends a recording. If it cannot be stored for now (the disk may be full), tries again, because there is no other
   * copy.
   */
  async sendRecorded(file: RecordedFile, content: Uint8Array, tap: SendingTap): Promise<void> {
    file.copy.end()
    for (let pause = firstPause; ; pause = Math.min(2 * pause, longestPause)) {
      const stored = await this.store(file, content, voice, tap)
      if (stored.ok) {
        void this.services.recordings.forget(this.accountId, file.name)
        return this.follow(stored.value, voice)
      }
      if (isMediaRefused(stored.failure)) {
        this.giveUp(tap)
        return this.chat.tell(stored.failure)
      }
      if (pause === firstPause) this.chat.tell({ messageKey: 'chat.recording_waits' })
      await wait(pause)
      if (!(await tap.isWanted())) return this.discardRecorded(file)
      // If the disk was full, the note may be missing as well.
      await this.noteRecorded(file, tap)
    }
  }

  /** To be called as soon as the user sends a file: its message gets the time and the quote of this moment. */
  tap(): SendingTap {
    const latestSentAt = this.chat.state.messages[0]?.sentAt ?? null
    const isWanted = this.services.recordings.untilCleared(this.chat.conversation)
    return {
      answered: this.replies.take(),
      latestSentAt,
      sentAt: deviceTime().getTime(),
      timer: this.settings.timer(),
      isWanted,
    }
  }

  /**
   * To be called if the file cannot be sent: selects the message again that it was to answer, unless the user has begun
   * another message.
   */
  giveUp({ answered }: SendingTap): void {
    this.replies.selectAgain(answered)
  }

  private newFile(type: PickedMedia['type']): NewFile {
    const name = createUniqueName(`file.${extensionOf[type]}`)
    const path = userFilePath(this.accountId, type, name)
    if (path === null) throw new Error('An account id that is no folder name')
    return { name, path: temporaryPath(path) }
  }

  private write({ path }: NewFile, content: Uint8Array | Blob): Promise<Result<void>> {
    const { privateFiles, guard } = this.services
    // `writeAt` is the fastest way for a recording, part of which would be lost if the application was closed
    // meanwhile.
    const work = () =>
      content instanceof Blob
        ? privateFiles.write(path, content)
        : privateFiles.writeAt(path, 0, [content.slice()])
    return guard.runAsync(work, { context: 'MediaSending.write' })
  }

  private async store(
    file: NewFile,
    content: Uint8Array | Blob,
    media: PickedMedia,
    tap: SendingTap,
  ): Promise<Result<PrivateMessage>> {
    const written = await this.write(file, content)
    return written.ok ? this.storeMessage(file, media, tap) : written
  }

  private async storeMessage(
    { name }: NewFile,
    media: PickedMedia,
    tap: SendingTap,
  ): Promise<Result<PrivateMessage>> {
    const message = await this.describe(name, media, tap)
    return message.ok ? this.services.sendMedia.call(this.accountId, message.value) : message
  }

  private async describe(
    fileName: string,
    media: PickedMedia,
    { answered, latestSentAt, sentAt, timer, isWanted }: SendingTap,
  ): Promise<Result<SendMediaMessageParams>> {
    const known = await timer
    return mapResult(known.ok ? known : await this.settings.timer(), (ttlSeconds) => ({
      receiverId: this.chat.conversation.peerId,
      fileName,
      media,
      latestSentAt,
      sentAt,
      replyToMessageId: answered?.messageId ?? null,
      ttlSeconds,
      isWanted,
    }))
  }

  private get accountId(): string {
    return this.chat.conversation.accountId
  }

  /** Uploads the file of a stored message. The upload goes on when the chat is closed. */
  private async follow(
    { id }: PrivateMessage,
    media: PickedMedia,
    copy?: () => Promise<Result<void>>,
  ): Promise<void> {
    void this.unread.answer()
    if (id === null) return
    const end = this.actions.begin(actionOf[media.type])
    await this.files.transfer(id, copy)
    end()
  }
}
