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
 * temporary path while it was spoken. It goes with its conversation, as all that has no message yet.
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

  async forget(accountId: string, fileName: string): Promise<void> {
    await this.preferences.remove(keyOf(accountId, fileName))
  }

  async clear(conversation: Conversation): Promise<void> {
    const key = chatOf(conversation)
    this.clearings.set(key, (this.clearings.get(key) ?? 0) + 1)
    const { accountId, peerId } = conversation
    const cleared = this.getAll(accountId).filter(({ receiverId }) => receiverId === peerId)
    await Promise.all(cleared.map(({ fileName }) => this.forget(accountId, fileName)))
  }

  /** True until the conversation is cleared the next time. */
  untilCleared(conversation: Conversation): () => boolean {
    const key = chatOf(conversation)
    const before = this.clearings.get(key)
    return () => this.clearings.get(key) === before
  }

  getAll(accountId: string): SendMediaMessageParams[] {
    const notes = this.preferences.keys(keyOf(accountId, '')).map((key) => this.preferences.getString(key))
    return notes.flatMap((note) => parseJson(note ?? '', orNull(readRecording)) ?? [])
  }

  /** What fails has its next turn at the next start. */
  async send(accountId: string, recording: SendMediaMessageParams): Promise<void> {
    const sent = await this.sending.call(accountId, recording)
    if (!sent.ok) return
    await this.forget(accountId, recording.fileName)
    if (sent.value.id !== null) void this.transfers.start(accountId, sent.value.id)
  }
}

const keyOf = (accountId: string, fileName: string) => `recording_${accountId}_${fileName}`

const chatOf = ({ accountId, peerId }: Conversation) => `${accountId}/${peerId}`
