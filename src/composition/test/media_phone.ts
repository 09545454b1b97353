import { afterEach, beforeEach, expect, vi } from 'vitest'
import { MessageFileTransfers } from '@/application/chat/files/message_file_transfers'
import {
  type SendMediaMessageParams,
  SendMediaMessageUseCase,
} from '@/application/chat/files/send_media_message_use_case'
import { ImageProcessingService } from '@/application/media/image_processing_service'
import { MediaEncryptionService } from '@/application/media/media_encryption_service'
import { MediaMessageStore } from '@/application/media/media_message_store'
import { VideoProcessingService } from '@/application/media/video_processing_service'
import { SocketAuthCoordinator } from '@/application/socket/socket_auth_coordinator'
import { StartupTasks } from '@/composition/start/startup_tasks'
import type { Subsystems } from '@/composition/subsystem'
import { AccountContext } from '@/core/context/account_context'
import { type Result, success } from '@/core/errors/result'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import { temporaryPath } from '@/domain/media/file_path'
import type { MediaMessageType } from '@/domain/media/media_message'
import { NodeUpload } from '@/platform/http/node_upload'
import { NodeWebSocket } from '@/platform/socket/phoenix_test_server'
import type { FaultOrder } from '../../../local_services/frame/faults'
import { athlete, type coach } from '../../../local_services/people/first_people'
import { memoryDevice } from './memory_device'
import { runningServices } from './running_services'
import { signedInPhone, signIn } from './signed_in_phone'

type Person = typeof coach

/** Large enough to be encrypted in two pieces and uploaded in two parts. */
export const content = new Uint8Array(1_300_000).map((_, index) => index % 251)

export const folderOf = (sender: Person, type: string) => `users/files/${type}/${sender.id}`

const noVideos = () => {
  throw new Error('A test that makes videos says how.')
}

/** A signed-in phone without screens, for tests of the files in messages. */
export class MediaPhone {
  constructor(
    readonly person: Person,
    readonly device: ReturnType<typeof memoryDevice>,
    readonly services: Subsystems,
  ) {}

  get files() {
    return this.device.files
  }

  /** Runs the work for the phone's account. Returns the value, or the text key of the error that the user would see. */
  async ask<T>(work: () => Promise<Result<T>>): Promise<T | string> {
    const answer = await AccountContext.run(this.person.id, work)
    return answer.ok ? answer.value : answer.failure.messageKey
  }

  /** Sends the file to the athlete. With null, the picked file is missing on the disk. */
  async pickAndSend(
    file: Uint8Array | null,
    fileName = 'a.aac',
    media: SendMediaMessageParams['media'] = { type: 'voice' },
    ttlSeconds: number | null = null,
  ): Promise<PrivateMessage | string> {
    const picked = temporaryPath(`${folderOf(this.person, media.type)}/${fileName}`)
    if (file) await this.files.write(picked, file)
    const rest = { latestSentAt: null, sentAt: Date.now(), replyToMessageId: null, ttlSeconds }
    const params = { receiverId: athlete.id, fileName, media, ...rest }
    return this.ask(() => this.services.get(SendMediaMessageUseCase).call(this.person.id, params))
  }

  /** Does the same as `pickAndSend`, and returns the local id of the message. */
  async store(...picked: Parameters<MediaPhone['pickAndSend']>): Promise<number> {
    const sent = await this.pickAndSend(...picked)
    if (typeof sent === 'string' || sent.id === null) throw new Error(String(sent))
    return sent.id
  }

  /** Uploads or downloads the file of the message, as screens do. */
  transfer = (id: number | null) =>
    this.ask(() => this.services.get(MessageFileTransfers).start(this.person.id, id ?? -1))
  cancel = (id: number) => this.services.get(MessageFileTransfers).cancel(this.person.id, id)

  /** Waits until the newest message in the chat with the sender has this type, and returns it. */
  async receive(sender: Person, type: MediaMessageType): Promise<PrivateMessage> {
    const conversation = { accountId: this.person.id, peerId: sender.id }
    const messages = this.services.get(PrivateMessageRepository)
    const newest = async () => (await messages.getMessages(conversation))[0]
    await expect.poll(newest).toMatchObject({ type })
    const message = await newest()
    if (!message) throw new Error('It has gone again.')
    return message
  }

  async describe(message: PrivateMessage) {
    const media = await this.ask(() => this.services.get(MediaMessageStore).read(message))
    if (typeof media === 'string') throw new Error(media)
    return media
  }

  async open(message: PrivateMessage, path: string): Promise<Uint8Array> {
    const { fileKey } = await this.describe(message)
    return this.services.get(MediaEncryptionService).decryptToMemory(path, fileKey ?? '')
  }

  end(): void {
    this.services.get(SocketAuthCoordinator).retireAccount(this.person.id)
  }
}

/** Starts local services for each test of the file, and provides phones that are signed in to them. */
export function mediaPhones() {
  const running = runningServices()
  let phones: MediaPhone[]

  beforeEach(() => {
    phones = []
    vi.stubGlobal('WebSocket', NodeWebSocket)
    vi.stubGlobal('XMLHttpRequest', NodeUpload)
  })

  afterEach(() => {
    for (const phone of phones) phone.end()
    vi.restoreAllMocks()
  })

  return {
    get services() {
      return running.services
    },
    received: (method: string, path: string) => running.services.received.find(method, path),
    order: (method: string, path: string, fault: Partial<FaultOrder>) =>
      running.services.faults.order({ method, path: `/file/api/${path}`, ...fault }),

    /** Signs the phone's account in again, after it has signed out. */
    signIn: ({ services, person }: MediaPhone) => signIn(services.get, running, person),

    async take(person: Person, device = memoryDevice()): Promise<MediaPhone> {
      const { services } = await signedInPhone(running, person, device)
      // Takes every picture as it is.
      services.set(ImageProcessingService, {
        makeShowable: async (picture) => success(picture),
        isShowable: async () => true,
        readImageFrameSize: async () => ({ width: 40, height: 30 }),
        processImage: async (path) => {
          const bytes = await device.files.read(path)
          return success({ bytes, width: 40, height: 30, blurHash: 'LK' })
        },
        encodeBlurHash: async () => 'LK',
      })
      services.set(VideoProcessingService, {
        isPlayable: async () => true,
        probe: noVideos,
        normalizeToMp4: noVideos,
        drawFrames: noVideos,
      })
      services.get(StartupTasks).runAfterFirstFrame()
      const phone = new MediaPhone(person, device, services)
      phones.push(phone)
      return phone
    },
  }
}
