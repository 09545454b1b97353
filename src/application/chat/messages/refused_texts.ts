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
  readonly key: string
  readonly text: string
  /** What its user is told of it. */
  readonly messageKey: TextKey | null
}

const readRefused = object((field) => ({
  value: field('value', text),
  messageKey: field('messageKey', text),
}))

/** The words of messages that the service has refused. They wait here, in the order in which they were sent. */
export class RefusedTexts {
  constructor(
    private readonly settings: Pick<UserSettingRepository, 'getByKeyPrefix' | 'delete'>,
    private readonly decryption: Pick<DecryptMessageListUseCase, 'call'>,
  ) {}

  /** Without those that cannot be opened now. */
  async getAll({ accountId, peerId }: Conversation): Promise<RefusedText[]> {
    const prefix = refusedTextKeyPrefix(peerId)
    const settings = valueOr(await this.settings.getByKeyPrefix(prefix), [])
    const localId = ({ key }: { key: string }) => Number(key.slice(prefix.length))
    const refused = settings
      .filter((setting) => setting.accountId === accountId)
      .sort((a, b) => localId(a) - localId(b))
      .map(({ key, value }) => ({ key, ...parseJson(value, readRefused) }))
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
    return refused.flatMap(({ key, messageKey }, index) => {
      const result = opened[index]
      if (result?.status !== 'success') return []
      const { content } = result.message.payload
      return [{ key, text: content, messageKey: isTextKey(messageKey) ? messageKey : null }]
    })
  }

  async delete(accountId: string, key: string): Promise<void> {
    await this.settings.delete({ accountId, key })
  }
}
