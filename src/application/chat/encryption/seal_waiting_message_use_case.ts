import type { E2eeKeyStore } from '@/application/keys/e2ee_key_store'
import { CryptoKeyMismatchFailure, NetworkFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import type { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import type { UserStateRepository } from '@/domain/presence/user_state_repository'
import { deviceTime } from '@/platform/calendar/device_time'
import { within } from '@/platform/promises/within'
import type { DecryptMessageListUseCase } from './decrypt_message_list_use_case'
import type { EncryptMessageUseCase } from './encrypt_message_use_case'
import { isForWriter, newestKeys } from './message_keys'

/** So long an answer counts, for messages that were written before it was asked for. */
const validity = 10_000
const patience = 5_000
/** So long messages wait for an answer, and then go with the key that is known here. */
const longestWait = 20_000

/**
 * Seals a message for the key that its receiver has when it leaves. When it was written, there may have been none on this
 * device, or another one: whoever begins anew on a new phone can read nothing that is sealed for the old key.
 */
export class SealWaitingMessageUseCase {
  /** By account and receiver: when the version of the key was asked for. */
  private readonly confirmed = new Map<string, { readonly askedAt: number; readonly validUntil: number }>()
  /** Since when there is no answer. */
  private readonly unanswered = new Map<string, number>()

  constructor(
    private readonly messages: Pick<PrivateMessageRepository, 'updateMessageValue'>,
    private readonly states: Pick<UserStateRepository, 'getStates'>,
    private readonly keyStore: Pick<E2eeKeyStore, 'peerLatest' | 'ensurePeerVersionAtLeast'>,
    private readonly decryption: Pick<DecryptMessageListUseCase, 'call'>,
    private readonly encryption: Pick<EncryptMessageUseCase, 'call'>,
  ) {}

  /** Answers the message as it can be sent; null when it has gone meanwhile. */
  async call(message: PrivateMessage): Promise<Result<PrivateMessage | null>> {
    const { id, userAccountId, receiverId, payload } = message
    if (payload.encryptionType !== 'e2ee') return success(message)
    const confirmed = await this.confirmKey(message)
    if (!confirmed.ok) return confirmed
    const newest = await this.keyStore.peerLatest(userAccountId, receiverId)
    if (!isForWriter(payload) && (!newest.ok || newest.value.version === payload.targetKeyVersion))
      return success(message)
    if (!newest.ok) return newest
    const [opened] = await this.decryption.call([message], { localOnly: true })
    if (id === null || opened?.status !== 'success') return failed(new CryptoKeyMismatchFailure())
    const keys = newestKeys(receiverId)
    const sealed = await this.encryption.call(userAccountId, { payload: opened.message.payload, keys })
    return sealed.ok ? success(await this.messages.updateMessageValue(id, sealed.value)) : sealed
  }

  /** In the account's context. Success means that the newest key is here, as far as that can be found out. */
  private async confirmKey({ userAccountId, receiverId, sentAt }: PrivateMessage): Promise<Result<void>> {
    const name = `${userAccountId} ${receiverId}`
    const known = this.confirmed.get(name)
    if (known && sentAt <= known.askedAt && performance.now() < known.validUntil) return success()
    const askedAt = deviceTime().getTime()
    const validUntil = performance.now() + validity
    const states = await within(patience, this.states.getStates([receiverId])).catch(() => null)
    if (states?.ok) {
      this.unanswered.delete(name)
      const version = states.value.find(({ userId }) => userId === receiverId)?.keyVersion ?? 0
      const newest = await this.keyStore.ensurePeerVersionAtLeast(userAccountId, receiverId, version)
      // Who is known to have another key by now could not read the message.
      if (!newest.ok) return newest
      this.confirmed.set(name, { askedAt, validUntil })
      return success()
    }
    const since = this.unanswered.get(name) ?? performance.now()
    this.unanswered.set(name, since)
    return performance.now() - since < longestWait ? failed(new NetworkFailure()) : success()
  }
}
