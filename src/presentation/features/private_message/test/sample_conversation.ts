import { plainPayload } from '@/domain/entities/private_messages/payload_message'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import { shownMessage } from './shown_message'

/** The n-th message, with such words. */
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

/** One of each kind of message that there is, the newest first. */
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

/** A long chat with lines of all lengths. */
export function longConversation(length: number): PrivateMessageViewModel[] {
  const words = 'امروز تمرین سبک داریم و فردا استراحت می‌کنیم تا بدن برای هفته بعد آماده شود'.split(' ')
  return Array.from({ length }, (_, index) => {
    const n = length - index
    const text = Array.from({ length: 1 + ((n * 7) % 40) }, (_, word) => words[(word + n) % words.length])
    const isMine = n % 5 < 2
    return sampleMessage(n, `${n} ${text.join(' ')}`, {
      isMine,
      status: 'seen',
      sentAt: Date.now() - index * 20 * 60_000,
    })
  })
}
