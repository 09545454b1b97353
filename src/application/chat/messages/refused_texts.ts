import { valueOr } from '@/core/errors/result'
import { object, parseJson, text } from '@/core/json/json_reader'
import { isTextKey, type TextKey } from '@/core/texts/text_table'
import type { Conversation } from '@/domain/chat/chats/conversation'
import { parseReceivedPayload } from '@/domain/chat/messages/payload_message'
import { createPrivateMessage } from '@/domain/chat/messages/private_message'
import { refusedTextKeyPrefix } from '@/domain/settings/user_setting_keys'
import type { UserSettingRepository } from '@/domain/settings/user_setting_repository'
import type { DecryptMessageListUseCase } from '../encryption/decrypt_message_list_use_case'

export interface RefusedText {
  /** The setting in which it waits. */
  readonly id: string
  readonly text: string
  /** The server's id of the message that it answered. */
  readonly answers: string | null
  /** The local id of the message that was to say so; null for a text that was a message itself. */
  readonly editedId: number | null
  /** What its user is told of it. */
  readonly messageKey: TextKey | null
}

const readRefused = object((field) => ({
  isEdit: field('kind', text) === 'edit',
  value: field('value', text),
  answers: field('answers', text, null),
  messageKey: field('messageKey', text),
}))

/** What the service has refused, in the order of the messages. `ConversationWords` fetches it from here. */
export class RefusedTexts {
  constructor(
    private readonly settings: Pick<UserSettingRepository, 'getByKeyPrefix' | 'delete'>,
    private readonly decryption: Pick<DecryptMessageListUseCase, 'call'>,
  ) {}

  /** Without those that cannot be opened now. */
  async getAll({ accountId, peerId }: Conversation): Promise<RefusedText[]> {
    const prefix = refusedTextKeyPrefix(peerId)
    const settings = valueOr(await this.settings.getByKeyPrefix(prefix), [])
    const refused = settings
      .filter((setting) => setting.accountId === accountId)
      .map(({ key, value }) => {
        return { id: key, localId: Number(key.slice(prefix.length)), ...parseJson(value, readRefused) }
      })
      .sort((a, b) => a.localId - b.localId)
    const messages = refused.map(({ value }) =>
      createPrivateMessage({
        userAccountId: accountId,
        messageId: null,
        senderId: accountId,
        receiverId: peerId,
        type: 'text',
        payload: parseReceivedPayload(value),
        sentAt: 0,
        status: 'failed',
      }),
    )
    const opened = await this.decryption.call(messages, { localOnly: true })
    return refused.flatMap(({ id, localId, isEdit, answers, messageKey }, index) => {
      const result = opened[index]
      if (result?.status !== 'success') return []
      const reason = isTextKey(messageKey) ? messageKey : null
      const { content } = result.message.payload
      return [{ id, text: content, answers, editedId: isEdit ? localId : null, messageKey: reason }]
    })
  }

  async delete(accountId: string, id: string): Promise<void> {
    await this.settings.delete({ accountId, key: id })
  }
}
