import type { PayloadMessage } from '@/domain/chat/messages/payload_message'
import {
  changePrivateMessage,
  conversationOf,
  type PrivateMessage,
} from '@/domain/chat/messages/private_message'
import type { DecryptionStatus, EnvelopeOpener, OpenedEnvelope } from '@/domain/keys/envelope_opener'
import { keysOf, type MessageKeys } from './message_keys'
import type { ReadMessageSecretResolver } from './read_message_secret_resolver'

export interface DecryptedMessageResult {
  readonly status: DecryptionStatus
  /** The message with its texts decrypted, as far as possible. */
  readonly message: PrivateMessage
  /** The status of the quoted text; `success` when there is none. */
  readonly quoteStatus: DecryptionStatus
  /** Whether the message may open later, because the service has not been asked for its keys, or could not be. */
  readonly lacksKey?: boolean
  /** The same for the quoted text. */
  readonly quoteLacksKey?: boolean
}

/** Encrypted texts that the same secret should decrypt. */
interface Group {
  readonly accountId: string
  readonly keys: MessageKeys
  readonly envelopes: PayloadMessage[]
}

/**
 * Decrypts stored messages of any conversations. A quoted text keeps the envelope in which it was first encrypted, so
 * it is decrypted separately, with the keys that this envelope names.
 */
export class DecryptMessageListUseCase {
  constructor(
    private readonly secrets: ReadMessageSecretResolver,
    private readonly opener: EnvelopeOpener,
  ) {}

  /** Returns one result for each message, in the same order. `localOnly`: does not ask the service for missing keys. */
  async call(
    messages: readonly PrivateMessage[],
    options?: { localOnly?: boolean },
  ): Promise<DecryptedMessageResult[]> {
    const opened = new Map<PayloadMessage, OpenedEnvelope>()
    const lackingKeys = new Set<PayloadMessage>()
    const open = async (group: Group) => {
      if (await this.open(group, opened, options)) return
      for (const envelope of group.envelopes) lackingKeys.add(envelope)
    }
    await Promise.all(groupByKeys(messages).map(open))
    return messages.map((message) => ({
      ...withOpenedTexts(message, opened),
      lacksKey: lackingKeys.has(message.payload),
      quoteLacksKey: Boolean(message.replyStub?.value && lackingKeys.has(message.replyStub.value)),
    }))
  }

  /** Returns false if the right keys of the group may still be found later. */
  private open(
    { accountId, keys, envelopes }: Group,
    opened: Map<PayloadMessage, OpenedEnvelope>,
    options?: { localOnly?: boolean },
  ): Promise<boolean> {
    const attempt = async (secret: string) => {
      const results = await this.opener.open(envelopes, secret)
      for (const [index, envelope] of envelopes.entries()) {
        const result = results[index]
        if (result?.status === 'success' || (result && !opened.has(envelope))) opened.set(envelope, result)
      }
      // All these envelopes name the same keys: if the secret opens one, those that it does not open are damaged.
      return results.some(({ status }) => status === 'success')
    }
    return this.secrets.readWithCandidates(accountId, keys, attempt, options)
  }
}

function groupByKeys(messages: readonly PrivateMessage[]): Group[] {
  const groups = new Map<string, Group>()
  const add = (message: PrivateMessage, writerId: string, envelope: PayloadMessage | null | undefined) => {
    if (envelope?.encryptionType !== 'e2ee') return
    const conversation = conversationOf(message)
    const keys = keysOf(conversation, writerId, envelope)
    const { accountId } = conversation
    const name = [accountId, keys.peerUserId, keys.myKeyVersion, keys.peerKeyVersion].join()
    const group = groups.get(name) ?? { accountId, keys, envelopes: [] }
    group.envelopes.push(envelope)
    groups.set(name, group)
  }
  for (const message of messages) {
    add(message, message.senderId, message.payload)
    add(message, message.replyStub?.senderId ?? '', message.replyStub?.value)
  }
  return [...groups.values()]
}

function withOpenedTexts(
  message: PrivateMessage,
  opened: ReadonlyMap<PayloadMessage, OpenedEnvelope>,
): DecryptedMessageResult {
  const open = (payload: PayloadMessage): { status: DecryptionStatus; payload: PayloadMessage } => {
    if (payload.encryptionType !== 'e2ee') return { status: 'success', payload }
    const result = opened.get(payload) ?? { status: 'failed' }
    return result.status === 'success'
      ? { status: 'success', payload: { ...payload, content: result.content } }
      : { status: result.status, payload }
  }
  const { replyStub } = message
  const body = open(message.payload)
  const quote = replyStub?.value ? open(replyStub.value) : null
  return {
    status: body.status,
    message: changePrivateMessage(message, {
      payload: body.payload,
      replyStub: replyStub && quote ? { ...replyStub, value: quote.payload } : replyStub,
    }),
    quoteStatus: quote?.status ?? 'success',
  }
}
