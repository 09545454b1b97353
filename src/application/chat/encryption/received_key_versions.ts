import type { Guard } from '@/core/errors/guard'
import { conversationOf, type PrivateMessage } from '@/domain/chat/messages/private_message'
import { AsyncMutex } from '@/platform/promises/async_mutex'
import { keysOf } from './message_keys'
import type { SyncKeyVersionsUseCase } from './sync_key_versions_use_case'

/**
 * Checks whether received messages name new keys, of a peer or of the account itself (from another device). This can
 * take a request for each peer, so it runs in the background, one check at a time for each account.
 */
export class ReceivedKeyVersions {
  private readonly queues = new Map<string, AsyncMutex>()

  constructor(
    private readonly keyVersions: Pick<SyncKeyVersionsUseCase, 'call'>,
    private readonly guard: Guard,
  ) {}

  note(accountId: string, messages: readonly PrivateMessage[]): void {
    const queue = this.queues.get(accountId) ?? new AsyncMutex()
    this.queues.set(accountId, queue)
    const sealed = messages.filter(({ payload }) => payload.encryptionType === 'e2ee')
    // The last message of each writer in a conversation names the newest keys.
    const last = new Map(sealed.map((one) => [`${one.senderId} ${one.receiverId}`, one]))
    for (const message of last.values()) {
      const keys = keysOf(conversationOf(message), message.senderId, message.payload)
      const look = () => this.keyVersions.call(accountId, keys)
      void this.guard.runBoundary(() => queue.synchronized(look), 'ReceivedKeyVersions.note')
    }
  }

  clearAccount(accountId: string): void {
    this.queues.delete(accountId)
  }
}
