import { setTimeout as wait } from 'node:timers/promises'
import type { Frame } from '../frame/service.ts'
import { isTimed, type Message } from '../services/chat/message.ts'
import { confirmMessages, markRangeSeen } from '../services/chat/receipts.ts'
import { sendMessage } from '../services/chat/sending.ts'
import type { Letters } from './letters.ts'

/** What a resident could read of a message that a client has sent. */
export interface ReadMessage {
  readonly messageId: string
  readonly senderId: string
  readonly receiverId: string
  readonly type: Message['type']
  /** Null when it could not be opened: then no other client could open it either. */
  readonly text: string | null
  readonly quote: string | null
}

/** Opens a message and what it quotes, and says in the terminal what cannot be opened. */
export function readMessage({ print }: Frame, letters: Letters, message: Message): ReadMessage {
  const { id: messageId, senderId, receiverId, type } = message
  const open = (authorId: string, value: string) => {
    try {
      return letters.read({ residentId: receiverId, peerId: senderId }, authorId, value)
    } catch (error) {
      print(`Message ${messageId} from ${senderId} cannot be opened: ${error}`)
      return null
    }
  }
  const text = open(senderId, message.value)
  const quote = message.reply?.value === undefined ? null : open(message.reply.senderId, message.reply.value)
  return { messageId, senderId, receiverId, type, text, quote }
}

/** What a person does with a message: gets it, sees it, types, and answers. */
export async function answerMessage(
  frame: Frame,
  letters: Letters,
  message: Message,
  { text, moment, signal }: { text: string | null; moment: number; signal: AbortSignal },
) {
  const { id, senderId: peerId, receiverId: residentId } = message
  const pause = () => wait(moment, undefined, { signal, ref: false })
  const act = (type: string) => {
    const action = { senderUserId: residentId, receiverUserId: peerId, type }
    frame.socket.send(peerId, 'receive.message.action', action)
  }

  const arrived = { event: 'delivery.message', messageIds: [id], isSeen: false }
  confirmMessages(frame, { userId: residentId }, peerId, arrived)
  await pause()
  if (isTimed(message)) {
    const seen = { event: 'seen.message', messageIds: [id], isSeen: true }
    confirmMessages(frame, { userId: residentId }, peerId, seen)
  } else {
    markRangeSeen(frame, residentId, peerId, { fromMessageId: id, toMessageId: id })
  }
  await pause()
  act('typing')
  await pause()
  act('stop')
  const words = text === null ? 'پیامت رسید، ولی نتوانستم بازش کنم.' : answers[message.type](text)
  const value = letters.answer({ residentId, peerId }, message.value, words)
  sendMessage(frame, { senderId: residentId, receiverId: peerId, type: 'text', value, ttlSeconds: null })
}

const answers = {
  text: (text: string) => `پیامت رسید: «${text.length > 40 ? `${text.slice(0, 40)}…` : text}»`,
  voice: () => 'صدایت را شنیدم.',
  image: () => 'عکست را دیدم، قشنگ بود!',
  video: () => 'ویدیویت را دیدم.',
}
