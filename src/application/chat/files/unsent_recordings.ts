import { integer, object, orNull, parseJson, text } from '@/core/json/json_reader'
import type { Conversation } from '@/domain/chat/chats/conversation'
import type { Preferences } from '@/platform/preferences/preferences'
import type { MessageFileTransfers } from './message_file_transfers'
import type { SendMediaMessageParams, SendMediaMessageUseCase } from './send_media_message_use_case'

type Recording = Omit<SendMediaMessageParams, 'isWanted'>

const readRecording = object<Recording>((field) => ({
  receiverId: field('receiverId', text),
  fileName: field('fileName', text),
  media: { type: 'voice' },
  latestSentAt: field('latestSentAt', integer, null),
  sentAt: field('sentAt', integer),
  replyToMessageId: field('replyToMessageId', text, null),
  ttlSeconds: field('ttlSeconds', integer, null),
}))

/**
 * What was recorded and sent, until its message is stored: the application can end before. The sound has come to its
 * temporary path while it was spoken.
 */
export class UnsentRecordings {
  /** How often each conversation was cleared since the start, known once the last clearing is over. */
  private readonly clearings = new Map<string, Promise<number>>()

  constructor(
    private readonly preferences: Preferences,
    private readonly sending: Pick<SendMediaMessageUseCase, 'call'>,
    private readonly transfers: Pick<MessageFileTransfers, 'start'>,
  ) {}

  async note(accountId: string, recording: Recording): Promise<void> {
    await this.preferences.set(keyOf(accountId, recording.fileName), JSON.stringify(recording))
  }

  /** False when it could not be forgotten, and would be sent at the next start. */
  forget(accountId: string, fileName: string): Promise<boolean> {
    return this.preferences.remove(keyOf(accountId, fileName))
  }

  /** What waits is cleared with its conversation, unless that fails. */
  clearWith(conversation: Conversation, clear: () => Promise<void>): Promise<void> {
    const key = chatOf(conversation)
    const before = this.clearings.get(key) ?? Promise.resolve(0)
    const clearing = this.forgetWith(conversation, clear)
    const after = clearing.then(
      async () => (await before) + 1,
      () => before,
    )
    this.clearings.set(key, after)
    return clearing
  }

  /** True until the conversation is cleared the next time. Waits for a clearing that may still fail. */
  untilCleared(conversation: Conversation): () => Promise<boolean> {
    const key = chatOf(conversation)
    const before = this.clearings.get(key)
    return async () => ((await this.clearings.get(key)) ?? 0) === ((await before) ?? 0)
  }

  private async forgetWith({ accountId, peerId }: Conversation, clear: () => Promise<void>): Promise<void> {
    const noted = this.getAll(accountId).filter(({ receiverId }) => receiverId === peerId)
    try {
      const forgotten = await Promise.all(noted.map(({ fileName }) => this.forget(accountId, fileName)))
      if (forgotten.includes(false)) throw new Error('A recording could not be forgotten')
      await clear()
    } catch (error) {
      await Promise.all(noted.map((recording) => this.note(accountId, recording)))
      throw error
    }
  }

  getAll(accountId: string): Recording[] {
    const notes = this.preferences.keys(keyOf(accountId, '')).map((key) => this.preferences.getString(key))
    return notes.flatMap((note) => parseJson(note ?? '', orNull(readRecording)) ?? [])
  }

  /** What fails has its next turn at the next start. */
  async send(accountId: string, recording: Recording): Promise<void> {
    const isKept = this.untilCleared({ accountId, peerId: recording.receiverId })
    const isNoted = () => this.preferences.getString(keyOf(accountId, recording.fileName)) !== null
    const isWanted = async () => (await isKept()) && isNoted()
    const sent = await this.sending.call(accountId, { ...recording, isWanted })
    if (!sent.ok) return
    await this.forget(accountId, recording.fileName)
    if (sent.value.id !== null) void this.transfers.start(accountId, sent.value.id)
  }
}

const keyOf = (accountId: string, fileName: string) => `recording_${accountId}_${fileName}`

const chatOf = ({ accountId, peerId }: Conversation) => `${accountId}/${peerId}`
