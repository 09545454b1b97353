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
 * Remembers the recordings that the user has sent until their messages are stored, because the application can end
 * before. The sound itself was written to its temporary path during the recording.
 */
export class UnsentRecordings {
  /** How often each conversation was cleared since the start. Resolves when the last clearing has ended. */
  private readonly clearings = new Map<string, Promise<number>>()

  constructor(
    private readonly preferences: Preferences,
    private readonly sending: Pick<SendMediaMessageUseCase, 'call'>,
    private readonly transfers: Pick<MessageFileTransfers, 'start'>,
  ) {}

  async note(accountId: string, recording: Recording): Promise<void> {
    await this.preferences.set(keyOf(accountId, recording.fileName), JSON.stringify(recording))
  }

  /** Returns false if the recording could not be removed, and would be sent at the next start. */
  forget(accountId: string, fileName: string): Promise<boolean> {
    return this.preferences.remove(keyOf(accountId, fileName))
  }

  /** Removes the conversation's recordings together with its messages (`clear`). Restores them if that fails. */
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

  /** Resolves when no clearing of the conversation is running: it would also delete a message that is stored meanwhile. */
  async clearingEnded(conversation: Conversation): Promise<void> {
    await this.clearings.get(chatOf(conversation))
  }

  /** Returns a check that is true until the conversation is cleared again. It waits for a running clearing to end. */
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

  /**
   * Stores the recording's message and starts its upload. If the message cannot be stored now, but may be later, the
   * next start tries it again.
   */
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
