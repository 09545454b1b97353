import { integer, object, orNull, parseJson, text } from '@/core/json/json_reader'
import type { Conversation } from '@/domain/chat/chats/conversation'
import type { Preferences } from '@/platform/preferences/preferences'
import type { MessageFileTransfers } from './message_file_transfers'
import type { SendMediaMessageParams, SendMediaMessageUseCase } from './send_media_message_use_case'

const readRecording = object<SendMediaMessageParams>((field) => ({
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
  /** How often each conversation was cleared since the start. */
  private readonly clearings = new Map<string, number>()

  constructor(
    private readonly preferences: Preferences,
    private readonly sending: Pick<SendMediaMessageUseCase, 'call'>,
    private readonly transfers: Pick<MessageFileTransfers, 'start'>,
  ) {}

  async note(accountId: string, recording: SendMediaMessageParams): Promise<void> {
    await this.preferences.set(keyOf(accountId, recording.fileName), JSON.stringify(recording))
  }

  /** False when it could not be forgotten, and would be sent at the next start. */
  forget(accountId: string, fileName: string): Promise<boolean> {
    return this.preferences.remove(keyOf(accountId, fileName))
  }

  /** What waits is cleared with its conversation, unless that fails. */
  async clearWith(conversation: Conversation, clear: () => Promise<void>): Promise<void> {
    const key = chatOf(conversation)
    const before = this.clearings.get(key) ?? 0
    const { accountId, peerId } = conversation
    const noted = this.getAll(accountId).filter(({ receiverId }) => receiverId === peerId)
    this.clearings.set(key, before + 1)
    try {
      const forgotten = await Promise.all(noted.map(({ fileName }) => this.forget(accountId, fileName)))
      if (forgotten.includes(false)) throw new Error('A recording could not be forgotten')
      await clear()
    } catch (error) {
      this.clearings.set(key, before)
      await Promise.all(noted.map((recording) => this.note(accountId, recording)))
      throw error
    }
  }

  /** True until the conversation is cleared the next time. */
  untilCleared(conversation: Conversation): () => boolean {
    const key = chatOf(conversation)
    const before = this.clearings.get(key) ?? 0
    return () => (this.clearings.get(key) ?? 0) === before
  }

  getAll(accountId: string): SendMediaMessageParams[] {
    const notes = this.preferences.keys(keyOf(accountId, '')).map((key) => this.preferences.getString(key))
    return notes.flatMap((note) => parseJson(note ?? '', orNull(readRecording)) ?? [])
  }

  /** What fails has its next turn at the next start. */
  async send(accountId: string, recording: SendMediaMessageParams): Promise<void> {
    const isWanted = () => this.preferences.getString(keyOf(accountId, recording.fileName)) !== null
    const sent = await this.sending.call(accountId, { ...recording, isWanted })
    if (!sent.ok) return
    await this.forget(accountId, recording.fileName)
    if (sent.value.id !== null) void this.transfers.start(accountId, sent.value.id)
  }
}

const keyOf = (accountId: string, fileName: string) => `recording_${accountId}_${fileName}`

const chatOf = ({ accountId, peerId }: Conversation) => `${accountId}/${peerId}`
