import { plainPayload } from '@/domain/chat/messages/payload_message'
import type { ImageMessage, MediaMessage } from '@/domain/media/media_message'
import type { MessageFile } from '@/presentation/shared/messages/message_files_cubit'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import { shownMessage } from './shown_message'

/** The n-th message, from the peer unless `isMine`. */
export function sampleMessage(
  n: number,
  text = `message ${n}`,
  { isMine = false, ...values }: Partial<PrivateMessageViewModel> = {},
): PrivateMessageViewModel {
  const [senderId, receiverId] = isMine ? ['me', 'peer'] : ['peer', 'me']
  return { ...shownMessage(n, { senderId, receiverId, payload: plainPayload(text) }), ...values }
}

const hour = 3_600_000
const midnight = new Date().setHours(0, 0, 0, 0)
const sealed = (content: string, ttlSeconds: number | null = null) => ({
  ...plainPayload(content, ttlSeconds),
  encryptionType: 'e2ee' as const,
})

/** Text messages of many kinds, the newest first. */
export function sampleConversation(): PrivateMessageViewModel[] {
  let sentAt = midnight - 30 * hour
  const say = (text: string, values: Partial<PrivateMessageViewModel> = {}, later = 60_000) => {
    sentAt += later
    return { text, sentAt, values }
  }
  const mine = { isMine: true, status: 'seen' as const }
  const quote = {
    messageId: 'quoted',
    senderId: 'peer',
    isMine: false,
    type: 'text' as const,
    decryptionStatus: 'success' as const,
    payload: plainPayload('فردا ساعت هفت تمرین داریم؟ لطفاً کفش مناسب همراه داشته باشید.'),
  }
  const told = [
    say('سلام! وقت‌تان به‌خیر 🌿'),
    say('سلام، خوبید؟', mine),
    say(
      'برنامه هفته آینده آماده است. روزهای زوج تمرین قدرتی داریم و روزهای فرد دویدن آرام؛ هر وقت فرصت کردید نگاهی بیندازید و اگر جایی با زمان شما جور نیست بگویید تا عوضش کنم.',
    ),
    say('https://example.com/plans/spring-2027?week=3', {}, 5_000),
    say('عالی است، ممنون از @sara_ahmadi', mine, 20 * hour),
    say('Monday: squats 5×5\nسه‌شنبه: استراحت\nWednesday: easy run, 6 km', mine, 8_000),
    say('👍', {}, 90_000),
    say('بله، حتماً.', { ...mine, repliedMessage: quote }, 6 * hour),
    say('ممنون', { ...mine, status: 'sentSuccess', editedAt: 1 }, 3_000),
    say('این پیام خودش ناپدید می‌شود.', {
      payload: sealed('این پیام خودش ناپدید می‌شود.', 60),
      ttlSeconds: 60,
      expiresAt: Date.now() + 40_000,
    }),
    say('', { decryptionStatus: 'corrupted' }, 4_000),
    say('See you tomorrow at 7, don’t forget your shoes!'),
    say('باشه!', { ...mine, messageId: null, status: 'failed' }),
    say('الان راه می‌افتم', { ...mine, messageId: null, status: 'sending' }, 2_000),
  ]
  return told
    .map(({ text, sentAt: at, values }, index) => sampleMessage(index + 1, text, { sentAt: at, ...values }))
    .reverse()
}

const file = {
  originalUniqueName: 'file',
  displayName: 'file',
  fileId: '',
  uploadSessionId: null,
  size: 1_400_000,
  mimeType: '',
  fileKey: null,
}
const look = {
  ...file,
  width: 1024,
  height: 768,
  blurHash: 'U7FgqeQ:H[_L^nofkCae01yB%y8|%gV[V[tQ',
  caption: null,
}
const image: ImageMessage = { ...look, type: 'image' }
const video: MediaMessage = {
  ...look,
  type: 'video',
  width: 640,
  height: 360,
  duration: 6,
  thumbnailOriginalUniqueName: null,
  thumbnailFileId: null,
  thumbnailUploadSessionId: null,
  thumbnailSize: 0,
  thumbnailMimeType: '',
  thumbnailFileKey: null,
  trimStartMs: null,
  trimEndMs: null,
  thumbnailIsPublic: false,
}
const voice: MediaMessage = { ...file, type: 'voice', duration: 8 }

const here = { isHere: true, status: 'done', phase: { stage: 'preparing' } } as const
const pictureAt = (path: string) => ({ path, fileKey: null })

/** Returns a file for each message that has one, all on this device. */
export function filesOf(messages: readonly PrivateMessageViewModel[]): [number, MessageFile][] {
  return messages.flatMap(({ localId, media }) =>
    media ? [[localId, { ...here, media, path: 'picture', picture: pictureAt('picture') }]] : [],
  )
}

/** Messages with files in several states. The paths are those of sample files: see `sampleServices`. */
export function sampleMedia(): { messages: PrivateMessageViewModel[]; files: [number, MessageFile][] } {
  const away = { ...here, isHere: false, picture: null, status: 'waiting' } as const
  const timed = { ttlSeconds: 60, payload: sealed('', 60), isCovered: true }
  const sent: {
    media: MediaMessage
    path: string
    state?: Partial<MessageFile>
    values?: Partial<PrivateMessageViewModel>
  }[] = [
    { media: image, path: 'picture' },
    {
      media: { ...image, width: 400, height: 1400 },
      path: 'long picture',
      values: { isMine: true, status: 'seen' },
    },
    { media: image, path: '', state: away },
    {
      media: image,
      path: 'picture two',
      state: { status: 'moving', phase: { stage: 'uploading', fraction: 0.4 } },
      values: { isMine: true, messageId: null, status: 'sending' },
    },
    { media: image, path: 'picture', values: timed },
    { media: video, path: 'video', state: { picture: pictureAt('wide picture') }, values: { isMine: true } },
    { media: voice, path: 'voice one' },
    { media: voice, path: 'voice two', values: { isMine: true, status: 'seen' } },
    { media: voice, path: 'voice three', state: away },
    { media: voice, path: 'voice four', values: timed },
  ]
  const messages = sent.map(({ media, values }, index) =>
    sampleMessage(index + 1, '-', {
      type: media.type,
      media,
      sentAt: midnight + (index + 1) * 60_000,
      ...values,
    }),
  )
  const files = sent.map(({ media, path, state }, index): [number, MessageFile] => [
    index + 1,
    { ...here, media, path, picture: pictureAt(path), ...state },
  ])
  return { messages: messages.reverse(), files }
}

/** A long chat with lines of all lengths, and a picture now and then. */
export function longConversation(length: number, newestAt = Date.now()): PrivateMessageViewModel[] {
  const words = 'امروز تمرین سبک داریم و فردا استراحت می‌کنیم تا بدن برای هفته بعد آماده شود'.split(' ')
  return Array.from({ length }, (_, index) => {
    const n = length - index
    const text = Array.from({ length: 1 + ((n * 7) % 40) }, (_, word) => words[(word + n) % words.length])
    const isMine = n % 5 < 2
    const picture = n % 8 === 0 ? ({ type: 'image', media: image } as const) : {}
    return sampleMessage(n, `${n} ${text.join(' ')}`, {
      isMine,
      status: 'seen',
      sentAt: newestAt - index * 20 * 60_000,
      ...picture,
    })
  })
}
