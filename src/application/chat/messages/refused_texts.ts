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
  /** The key of the setting in which the text is stored. */
  readonly id: string
  readonly text: string
  /** The server's id of the message to which the text replied; null if it was no reply. */
  readonly answers: string | null
  /** The local id of the message whose edit was refused; null if a new message was refused. */
  readonly editedId: number | null
  /** What the user is told about the refusal. */
  readonly messageKey: TextKey | null
}

const readRefused = object((field) => ({
  isEdit: field('kind', text) === 'edit',
  value: field('value', text),
  answers: field('answers', text, null),
  messageKey: field('messageKey', text),
}))

/** The texts of messages and edits that the service has refused, until `ConversationWords` takes them over. */
export class RefusedTexts {
  constructor(
    private readonly settings: Pick<UserSettingRepository, 'getByKeyPrefix' | 'delete'>,
    private readonly decryption: Pick<DecryptMessageListUseCase, 'call'>,
  ) {}

  /** Returns the refused texts in the order of their messages, without those that cannot be decrypted now. */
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
