import { valueOr } from '@/core/errors/result'
import { object, parseJson, text } from '@/core/json/json_reader'
import { isTextKey, type TextKey } from '@/core/texts/text_table'
import type { Conversation } from '@/domain/chat/chats/conversation'
import { parseReceivedPayload } from '@/domain/chat/messages/payload_message'
import { createPrivateMessage, type PrivateMessage } from '@/domain/chat/messages/private_message'
import type { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import { refusedTextKeyPrefix } from '@/domain/settings/user_setting_keys'
import type { UserSettingRepository } from '@/domain/settings/user_setting_repository'
import type { DecryptMessageListUseCase } from '../encryption/decrypt_message_list_use_case'

export interface RefusedText {
  /** The setting in which it waits. */
  readonly key: string
  readonly text: string
  /** What its user is told of it. */
  readonly messageKey: TextKey | null
  /** The message that was to be edited so; null for words that stand nowhere else. */
  readonly edited: PrivateMessage | null
}

const readRefused = object((field) => ({
  value: field('value', text),
  messageKey: field('messageKey', text),
}))

/** The words of messages and edits that the service has refused wait here, in the order of their messages. */
export class RefusedTexts {
  constructor(
    private readonly settings: Pick<UserSettingRepository, 'getByKeyPrefix' | 'delete'>,
    private readonly messages: Pick<PrivateMessageRepository, 'getVisible'>,
    private readonly decryption: Pick<DecryptMessageListUseCase, 'call'>,
  ) {}

  /** Without those that cannot be opened now. */
  async getAll({ accountId, peerId }: Conversation): Promise<RefusedText[]> {
    const prefix = refusedTextKeyPrefix(peerId)
    const settings = valueOr(await this.settings.getByKeyPrefix(prefix), [])
    const refused = settings
      .filter((setting) => setting.accountId === accountId)
      .map(({ key, value }) => {
        return { key, localId: Number(key.slice(prefix.length)), ...parseJson(value, readRefused) }
      })
      .sort((a, b) => a.localId - b.localId)
    if (refused.length === 0) return []
    const localIds = refused.map(({ localId }) => localId)
    const visible = await this.messages.getVisible({ accountId, peerId }, localIds)
    const edited = new Map(visible.map((message) => [message.id, message]))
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
    return refused.flatMap(({ key, localId, messageKey }, index) => {
      const result = opened[index]
      if (result?.status !== 'success') return []
      const { content } = result.message.payload
      const reason = isTextKey(messageKey) ? messageKey : null
      return [{ key, text: content, messageKey: reason, edited: edited.get(localId) ?? null }]
    })
  }

  async delete(accountId: string, key: string): Promise<void> {
    await this.settings.delete({ accountId, key })
  }

  /** The user has done with the edit of the message. */
  forgetEdit({ accountId, peerId }: Conversation, localId: number): Promise<void> {
    return this.delete(accountId, refusedTextKeyPrefix(peerId) + localId)
  }
}
