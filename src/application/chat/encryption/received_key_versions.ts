import type { Guard } from '@/core/errors/guard'
import { conversationOf, type PrivateMessage } from '@/domain/chat/messages/private_message'
import { AsyncMutex } from '@/platform/promises/async_mutex'
import type { SyncKeyVersionsUseCase } from './sync_key_versions_use_case'

/**
 * Looks for new keys behind received messages. That can take a request for each peer, so nobody waits for it, and each
 * account asks for one at a time.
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
    // The last message of each peer names its newest key.
    for (const message of new Map(sealed.map((one) => [one.senderId, one])).values()) {
      const look = () => this.keyVersions.call(conversationOf(message), message.payload)
      void this.guard.runBoundary(() => queue.synchronized(look), 'ReceivedKeyVersions.note')
    }
  }

  clearAccount(accountId: string): void {
    this.queues.delete(accountId)
  }
}
